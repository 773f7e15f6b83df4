// Gets the player's day: when it ends, its missions and its offer.
#pragma once

#include "data/player/event_info.h"
#include "data/player/record_info.h"
#include "modes/campaign/world/weekly_missions.h"
#include "net/server_request.h"

struct TimeUpdate : ReadRequest<TimeUpdate, WeeklyMissions> {
  static constexpr bool isOfScene = false;
  double sec_std = 0, sec_sp = 0;  // Unix seconds: end of the day, and of the super pass
  int a_c = 0, t_a = 0;            // number of the day in the attendance calendar, and of all days attended
  bool a_r = false;                // false only in the day's first reply: the attendance is still to be shown
  int t_h_id = 0, t_h_price = 0;   // today's hero in the shop
  std::string t_h_date;            // end of that offer
  int m_l_id_1 = 0, m_l_id_2 = 0, m_l_id_3 = 0, m_l_id_4 = 0;
  int m_c_1 = 0, m_c_2 = 0, m_c_3 = 0, m_c_4 = 0;  // above 0: the reward of that mission was claimed
  ExpInfo exp_info;
  std::optional<std::vector<EventList>> event_list;  // events of this day; nullopt: the old ones stay
  std::optional<EventFoolsDay> event_fools_day;
  FIELDS_WITH(ServerRequest, sec_std, sec_sp, a_c, t_a, a_r, t_h_id, t_h_price, t_h_date, m_l_id_1, m_l_id_2, m_l_id_3,
              m_l_id_4, m_c_1, m_c_2, m_c_3, m_c_4, exp_info, event_list, event_fools_day)

  // Whether a reply has come since the game was started or restarted. The first one keeps the counters from the login,
  // unless the day has changed since; later ones reset them on a new day.
  static inline bool isLoginUpdateComplete = false;

  static void Request(const Callback& callback);
  void Succeed() override;

 private:
  static inline double lastDayEnd = 0;
};
