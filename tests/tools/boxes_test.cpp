// Each kind of message box in each language, opened and closed by a player's press. Nothing in it is cut off or empty.
#include "../game_test.h"
#include "core/popup.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "lobby/popup_alarm.h"

using namespace engine;

namespace {

using BoxesTest = GameTest;

// What a text lacks to be read, or nothing.
std::string faultOf(const Text& text) {
  const Rectangle& place = text.rectangle();
  if (text.text().empty()) return "is empty";
  if (text.preferredHeight(place.inner().width) > place.inner().height + 1) return "is cut off";
  if (text.object().getInParents<ScrollView>()) return "";
  for (const Vec3& corner : place.corners())
    if (std::abs(corner.x) > canvasSize().x / 2 || std::abs(corner.y) > canvasSize().y / 2) return "leaves the screen";
  return "";
}

}  // namespace

TEST_F(BoxesTest, EachIsLegibleAndCanBeAnswered) {
  addContentFolders();
  ASSERT_TRUE(loadScene("Boxes"));
  const std::pair<const char*, const char*> kinds[] = {{"Message", "OkButton"},    {"Long message", "OkButton"},
                                                       {"Question", "NoButton"},   {"Question for today", "NoButton"},
                                                       {"Text", "YesButton"},      {"Price", "NoButton"},
                                                       {"Not enough", "OkButton"}, {"Operators", "RewardButton"},
                                                       {"Mail", "RewardButton"},   {"Notice", "Okbutton"}};
  for (const char* language : {"kor", "eng", "spa", "chi"}) {
    EXPECT_EQ(press(std::string("Languages/") + language), "");
    for (const auto& [kind, answer] : kinds) {
      EXPECT_EQ(press(std::string("Kinds/") + kind), "") << language;
      app->runFor(1);
      const Ref<SceneObject> top = findObject("TopParent"), canvas = top ? top : findObject("PopCanvas");
      for (const Ref<Text>& text : canvas->getAllInChildren<Text>(SceneObject::Search::ActiveOnly))
        EXPECT_EQ(faultOf(*text), "") << language << ", " << kind << ", " << text->object().name;
      EXPECT_EQ(press(answer), "") << language << ", " << kind;
      app->runFor(0.5f);
      EXPECT_EQ(findObject("PopCanvas")->childCount(), 0) << kind;
    }
  }
  EXPECT_EQ(log.all(), "");
}
