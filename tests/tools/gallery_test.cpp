// The gallery shows everything that the engine draws. Each page must open by a press, log no warning, and look
// different from the previous one.
#include "engine/data/packages.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "game_test.h"

using namespace engine;

namespace {

using Gallery = GameTest;

}  // namespace

TEST_F(Gallery, PagesOpenAndDraw) {
  app.reset();
  app = std::make_unique<App>(AppOptions{.mode = RunMode::Offscreen});
  addContentFolders();
  ASSERT_TRUE(loadScene("Gallery"));
  app->runFor(0.5f);
  std::vector<Pixel> before;
  for (const char* tab : {"Tabs/World", "Closer", "Tabs/Controls", "Tabs/Texts", "Tabs/Showcases", "Box/Light",
                          "Box/Light", "Tabs/Battle", "Tabs/Card", "HeroImage", "InfoBox", "InfoBox", "Tabs/Motion",
                          "Filling/Fill", "Ground/Say", "Tabs/Tweens", "Again", "Tabs/Tips", "nextButton"}) {
    EXPECT_EQ(press(tab), "");
    app->runFor(0.2f);
    const auto pixels = screen().picture().pixels();
    EXPECT_FALSE(std::equal(pixels.begin(), pixels.end(), before.begin(), before.end())) << tab;
    before.assign(pixels.begin(), pixels.end());
  }
  EXPECT_EQ(log.all(), "");
}
