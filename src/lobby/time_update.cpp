#include "lobby/time_update.h"

#include <utility>

#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/date.h"
#include "events/event_record.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "modes/war_island/hub/war_island_requests.h"

namespace {

void beginDay(const TimeUpdate& today) {
  UserRecord& record = *UserRecord::Instance();
  record.SetDailyWorld(0, 0);
  record.SetDailyLeague(0, 0);
  record.LeagueTry = 0;  // the day's first league battle is free, also if the league's view stays open
  record.SetDailyDefence(0);
  record.SetDailySummon(0, 0);
  if (record.SummonRank < 1) SummonInit::Request(0, {});  // each day has its own boss, unless one is already summoned
  record.SetDailyFellowshipInfo(0, 0);
  if (today.event_list) EventRecord::Instance()->event_list = *today.event_list;
  EventRecord::Instance()->SetAprilFoolEventBox(today.event_fools_day);
  EventRecord::Instance()->SetDailyWordEvent();  // comes last, because it refreshes the events' views
}

}  // namespace

void TimeUpdate::Request(const Callback& callback) { Post({{"EMPTY", ""}}, callback); }

void TimeUpdate::Succeed() {
  PopupAlarmManager::Instance()->UpdateMissionTime(sec_std);
  UserData::Instance()->UpdateTime(sec_std, sec_sp);
  const bool isFirst = !std::exchange(isLoginUpdateComplete, true);
  const bool isNewDay = std::exchange(lastDayEnd, sec_std) != sec_std || isFirst;
  const bool loginWasToday = engine::Date::utcNow().parts().day == UserData::Instance()->LoginDate;
  UserRecord& record = *UserRecord::Instance();
  // Only the day's first reply says that the attendance page is still to be shown, so later ones don't change that.
  // Comes before beginDay, which may close the events' popup: after a login, the attendance page opens then.
  record.UpdateAttendance(a_c, isNewDay ? a_r : record.AttendanceReward);
  record.UpdateTotalAttendance(t_a);
  if (isNewDay && !(isFirst && loginWasToday)) beginDay(*this);
  record.UpdateMission(m_l_id_1, m_l_id_2, m_l_id_3, m_l_id_4, m_c_1, m_c_2, m_c_3, m_c_4);
  record.SetExpAll(exp_info);
  storeMissions();
  UserData::Instance()->UpdateData();  // updates views that are already open
}
