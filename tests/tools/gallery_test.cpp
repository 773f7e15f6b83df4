// The gallery shows everything that the engine draws. Each page must open by a press, log no warning, and look
// different from the previous one.
#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/data/packages.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"

using namespace engine;

TEST(Gallery, PagesOpenAndDraw) {
  std::vector<std::string> complaints;
  const int listener = addLogListener([&](std::string_view text, std::string_view, LogLevel level) {
    if (level != LogLevel::Log) complaints.emplace_back(text);
  });
  App app({.mode = RunMode::Offscreen});
  addContentFolders();
  ASSERT_TRUE(loadScene("Gallery"));
  app.runFor(0.5f);
  std::vector<Pixel> before;
  for (const char* tab : {"Tabs/World", "Closer", "Tabs/Controls", "Tabs/Texts", "Tabs/Showcases", "Box/Light",
                          "Box/Light", "Tabs/Battle", "Tabs/Card", "HeroImage", "InfoBox", "InfoBox", "Tabs/Motion",
                          "Filling/Fill", "Ground/Say", "Tabs/Tweens", "Again", "Tabs/Tips", "nextButton"}) {
    EXPECT_EQ(press(tab), "");
    app.runFor(0.2f);
    const auto pixels = screen().picture().pixels();
    EXPECT_FALSE(std::equal(pixels.begin(), pixels.end(), before.begin(), before.end())) << tab;
    before.assign(pixels.begin(), pixels.end());
  }
  removeLogListener(listener);
  EXPECT_EQ(complaints, std::vector<std::string>());
}
