#include "lobby/alarms/popup_alarm.h"

#include "core/tables/lang.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "game_test.h"

using namespace engine;

struct PopupAlarmTest : GameTest {
  PopupAlarmTest() { Lang::Instance()->init(); }
};

TEST_F(PopupAlarmTest, NoticeSlidesInAndOut) {
  const Ref<PopupAlarm> notice = PopupAlarm::SHOW({}, std::string(60, 'a'), "text", false, {});
  EXPECT_EQ(notice->TitleText->text(), std::string(50, 'a'));
  const auto left = [&notice] { return notice->object().rectangle()->anchoredPosition().x; };
  EXPECT_LT(left(), -1000);
  app->runFor(0.5f);
  EXPECT_EQ(left(), 0);
  EXPECT_NE(press("Okbutton"), "");
  app->runFor(4.5f);
  EXPECT_EQ(left(), 0);
  app->runFor(1);
  EXPECT_FALSE(notice);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 0);
}

TEST_F(PopupAlarmTest, ButtonCountsOnce) {
  int pressed = 0;
  PopupAlarm::SHOW_TOP_PARENT("title", "text", true, [&pressed] { ++pressed; });
  app->runFor(0.5f);
  EXPECT_EQ(press("Okbutton"), "");
  EXPECT_EQ(press("Okbutton"), "");
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 1);
  app->runFor(0.3f);
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(PopupAlarm::CountPopupAlarm, 0);
  EXPECT_FALSE(findObject("TopParent"));
}
