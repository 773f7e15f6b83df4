// The seven days of attendance, and the same days for the holder of a super pass. The server counts them and sends the
// gifts by mail; the popup stamps today, the first time that it is shown.
#pragma once

#include "core/base/game_object.h"
#include "rules/gifts.h"

class PopupAttendance : public engine::Component {
  COMPONENT(PopupAttendance, engine::Component)
  static constexpr int ATTENDANCE_COUNT_MAX = gift::attendanceDays;

  // Outside the lobby these do nothing.
  static void SHOW();
  static void SHOW_WITH_PACKAGE_EVENT_EVENT();  // after a login: the offers, the events, then the attendance

  void onCreated() override;
  void init();
  void Close();
  void showNotices();  // those that had to wait
  void ClickSuperPassBuy();
  OPERATIONS(Close, showNotices, ClickSuperPassBuy)

  GameObject Days, SuperPassDays;  // parents of the days' cells
  GameObject TodayAttendance, SuperPassTodayAttendance, SuperPassBuy;
  engine::Ref<engine::Text> SuperPassTitle, SuperPassRemainDay;
  FIELDS(Days, SuperPassDays, TodayAttendance, SuperPassTodayAttendance, SuperPassBuy, SuperPassTitle,
         SuperPassRemainDay)

 private:
  engine::Sequence setUp();
  void showSuperPass(int count, bool isTaken);

  engine::SequenceHandle opening;
};
