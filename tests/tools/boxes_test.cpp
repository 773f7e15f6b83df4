// Opens and closes each kind of message box in each language. Nothing in it may be cut off or empty.
#include "core/base/setting_manager.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "game_test.h"

using namespace engine;

namespace {

using BoxesTest = GameTest;

}  // namespace

TEST_F(BoxesTest, MessageBoxesAreLegibleAndClose) {
  addContentFolders();
  ASSERT_TRUE(loadScene("Boxes"));
  const std::pair<const char*, const char*> kinds[] = {
      {"Message", "OkButton"},  {"Long message", "OkButton"}, {"Question", "NoButton"},   {"For today", "NoButton"},
      {"Text", "YesButton"},    {"Price", "NoButton"},        {"Not enough", "OkButton"}, {"Operators", "RewardButton"},
      {"Mail", "RewardButton"}, {"Notice", "Okbutton"}};
  // The language is switched before the boxes are looked at, so the round begins with the one
  // after the current language.
  for (std::size_t i = 0; i < Lang::langValues.size(); ++i) {
    EXPECT_EQ(press("Next language"), "");
    const std::string language = SettingManager::Instance()->getLocalString();
    for (const auto& [kind, answer] : kinds) {
      EXPECT_EQ(press(std::string("Kinds/") + kind), "") << language;
      // Lets the box finish opening, as one still in motion could be reported as cut off.
      app->runFor(1);
      EXPECT_EQ(faultsInSight(), std::vector<std::string>()) << language << ", " << kind;
      // Covers the texts of the whole scene, not just those of the box.
      for (const Ref<Text>& text : findAll<Text>()) EXPECT_NE(text->text(), "") << text->object().path();
      EXPECT_EQ(press(answer), "") << language << ", " << kind;
      app->runFor(0.5f);
      // The answer has to remove the box from PopCanvas, or it would lie over the next kind.
      EXPECT_EQ(findObject("PopCanvas")->childCount(), 0) << kind;
    }
  }
  EXPECT_EQ(log.all(), "");
}
