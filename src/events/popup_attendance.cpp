#include "events/popup_attendance.h"

#include "app/game_master.h"
#include "core/base/always_active.h"
#include "core/base/deployment.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/variable_screen.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "events/event_popup_manager.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "shop/package_popup.h"
#include "shop/product_texts.h"
#include "shop/relay_station_view.h"

using namespace engine;

REGISTER(PopupAttendance)

namespace {

// Marks the days of one row. Days are counted from 1.
void showTrack(const SceneObject& days, SceneObject& stamp, int today, bool isTaken) {
  stamp.setActive(false);
  for (int day = 1; day <= PopupAttendance::ATTENDANCE_COUNT_MAX; ++day) {
    const GameObject cell = days.find(std::to_string(day) + "Day");
    cell->find("CompleteMask")->setActive(day < today);
    cell->find("TodayMask")->setActive(day == today);
    if (day != today || isTaken) continue;
    stamp.setParent(cell);
    stamp.setActive(true);
  }
}

}  // namespace

void PopupAttendance::onCreated() {
  for (const GameObject& days : {Days, SuperPassDays})
    for (int day = 1; day <= ATTENDANCE_COUNT_MAX; ++day) {
      const GameObject cell = days->find(std::to_string(day) + "Day");
      const bool isLast = day == ATTENDANCE_COUNT_MAX;
      cell->find("Gold/Number")->get<Text>()->setText(written(gift::attendanceGold(day)));
      cell->find("Balls/Number")
          ->get<Text>()
          ->setText(written(isLast ? gift::attendanceSuperBalls : gift::attendanceBalls));
    }
}

void PopupAttendance::SHOW() {
  if (const GameObject popup = findPath("/UI/PopCanvas/Attendance")) popup->get<PopupAttendance>()->init();
}

// Leaves out the offers if there is no store in which to buy them.
void PopupAttendance::SHOW_WITH_PACKAGE_EVENT_EVENT() {
  const Ref<PackagePopup> offers = PackagePopup::find();
  if (!offers) return;
  const auto showEvents = [] {
    EventPopupManager::find()->ShowWithCloseAction([] { TopPanel::Instance->showStamp(); });
  };
  if (deployment().storePage.empty()) return showEvents();
  offers->ShowWithCloseAction(showEvents);
}

void PopupAttendance::init() {
  opening.stop();
  opening = AlwaysActive::Run(setUp());
}

Sequence PopupAttendance::setUp() {
  co_await until([] { return GameMaster::Instance()->isLoadingComplete; });
  object().get<VariableScreen>()->Show();
  object().find("Image")->get<Animator>()->play("on");

  UserRecord& record = *UserRecord::Instance();
  showTrack(*Days, *TodayAttendance, record.AttendanceCount, record.AttendanceReward);
  showSuperPass(record.AttendanceCount, record.AttendanceReward);
  record.UpdateAttendance(record.AttendanceCount, true);
}

void PopupAttendance::showSuperPass(int count, bool isTaken) {
  const bool isSuperPassOn = UserData::Instance()->ValidSuperPassTime();
  SuperPassRemainDay->setText(isSuperPassOn ? format(Lang::MSG("SUPER_PASS_REMAIN_DAY"), superPassTimeLeft(false))
                                            : "");
  SuperPassTitle->setColor(ZQColor::GetColor(isSuperPassOn ? ZQColor::YELLOW : ZQColor::NORMAL));
  SuperPassBuy->setActive(!isSuperPassOn);
  showTrack(*SuperPassDays, *SuperPassTodayAttendance, isSuperPassOn ? count : 0, isTaken);
}

void PopupAttendance::Close() { object().get<VariableScreen>()->Done(); }
void PopupAttendance::showNotices() { PopupAlarmManager::Instance()->Show(1, true); }

void PopupAttendance::ClickSuperPassBuy() {
  Close();
  UIViewManager::Instance()->PushView(View::relayStation, RelayStationView::BuildInitData(true, false));
}
