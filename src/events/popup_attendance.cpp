#include "events/popup_attendance.h"

#include "app/game_master.h"
#include "core/base/deployment.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/fade.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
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

constexpr float fadeTime = 0.5f;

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
  const GameObject popup = findPath("/UI/PopCanvas/Attendance");
  if (!popup) return;
  popup->setActive(true);
  popup->get<PopupAttendance>()->init();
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
  fading.stop();
  opening.stop();
  opening = start(setUp());
}

Sequence PopupAttendance::setUp() {
  co_await until([] { return GameMaster::Instance()->isLoadingComplete; });
  object().find("Image")->get<Animator>()->play("on");
  object().get<CanvasGroup>()->alpha = 1;
  object().get<CanvasGroup>()->touch = true;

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

void PopupAttendance::Close() {
  opening.stop();
  if (!fading.running()) fading = start(fadeOut());
}

Sequence PopupAttendance::fadeOut() {
  const Ref<CanvasGroup> group = object().get<CanvasGroup>();
  group->touch = false;
  co_await fadeTo(group, 0, fadeTime);
  object().setActive(false);
  PopupAlarmManager::Instance()->Show(1, true);
}

void PopupAttendance::ClickSuperPassBuy() {
  Close();
  UIViewManager::Instance()->PushView(View::relayStation, RelayStationView::BuildInitData(true, false));
}
