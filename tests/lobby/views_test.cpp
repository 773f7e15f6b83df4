#include "app/game_master.h"
#include "core/ui/popup.h"
#include "engine/scene/world.h"
#include "engine/ui/painting.h"
#include "engine/ui/text.h"
#include "lobby/alarms/popup_alarm.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "screen_test.h"
#include "tutorial/click_school_script.h"
#include "tutorial/lessons/click_school_popup_manager.h"

using namespace engine;

namespace {

struct ViewsTest : ScreenTest {
  // Returns the texts that a notice covers, except the player's name.
  std::string whatANoticeCovers() {
    const Ref<PopupAlarm> notice = PopupAlarm::SHOW({}, "Lesson learnt: Drawer of Treasures", "Words", true, {});
    wait(0.6f);
    const Rect place = areaOf(notice->object());
    std::string covered;
    for (const Ref<Text>& text : findAll<Text>()) {
      const SceneObject& object = text->object();
      const bool isMeant = object.isWithin(notice->object()) || object.isWithin(*TopPanel::Instance->NamePanel);
      const Rect shared = intersection(place, areaOf(object));
      if (!isMeant && shared.width * shared.height > 0 && !text->text().empty()) covered += text->text() + "\n";
    }
    notice->SetOff();
    return covered;
  }
  void openLesson() {
    findPath("/UI/PopCanvas/ClickSchoolPopup")
        ->get<ClickSchoolPopupManager>()
        ->SetData(ClickSchoolScript::GET(101), false);
    wait(3);
  }
  static Rect areaOf(const SceneObject& object) { return boundsOf(object, object.rectangle()->area()); }
};

// Views that need a clan, a party or a tutorial are missing here; they have their own tests.
TEST_F(ViewsTest, ViewsOpenWithoutDataAndLeadBack) {
  enterLobby();
  for (const View view : {View::book, View::league, View::message, View::world, View::hero, View::item,
                          View::relayStation, View::research, View::mod, View::mission, View::WarIsland, View::question,
                          View::clan_guest, View::weekly_reward}) {
    SCOPED_TRACE(nameOf(view));
    UIViewManager::Instance()->PushView(view);
    wait(1);
    EXPECT_EQ(UIViewManager::Instance()->NowView(), view);
    EXPECT_EQ(whatANoticeCovers(), "");
    for (int step = 0; step < 2 && !UIViewManager::Instance()->IsMain(); ++step) go("TopPanel/BackButton", 1);
    ASSERT_TRUE(UIViewManager::Instance()->IsMain());
  }
}

TEST_F(ViewsTest, NoticeLeavesBackButtonUsable) {
  enterLobby();
  UIViewManager::Instance()->PushView(View::mission);
  wait(1);
  const Ref<PopupAlarm> notice = PopupAlarm::SHOW({}, "Lesson learnt: Drawer of Treasures", "Words", true, {});
  const Rect arrow = areaOf(*findShown("TopPanel/BackButton"));
  ASSERT_TRUE(app->runUntil([&] { return areaOf(notice->object()).right() > arrow.right() + 150; }));
  ASSERT_LT(areaOf(notice->object()).x, arrow.x);
  go("TopPanel/BackButton", 1);
  EXPECT_TRUE(UIViewManager::Instance()->IsMain());
}

TEST_F(ViewsTest, LessonIsReadableBesideNotice) {
  enterLobby();
  openLesson();
  look("lesson");
  EXPECT_EQ(whatANoticeCovers(), "");
}

TEST_F(ViewsTest, NoticeClosesOpenPopups) {
  enterLobby();
  const std::pair<View, void (*)()> ways[] = {
      {View::mission, [] { GameMaster::Instance()->ToMission(0); }},
      {View::world, [] { GameMaster::Instance()->SceneToStageViewForPopupAlarm(); }}};
  for (const auto& [view, go] : ways) {
    SCOPED_TRACE(nameOf(view));
    openLesson();
    go();
    wait(2);
    EXPECT_EQ(UIViewManager::Instance()->NowView(), view);
    EXPECT_FALSE(PopupManager::Instance()->isAnyOpen());
  }
}

}  // namespace
