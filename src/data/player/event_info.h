// The events for players, as sent by the server.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/base/fields.h"

// A running event.
struct EventList {
  enum EVENT_KIND { REVIEW = 1, PUSH = 2, WORD = 3, APRIL_FOOL = 4 };

  int id = 0;
  std::string s_t, e_t;  // start and end, in UTC
  FIELDS(id, s_t, e_t)
};

// The word event: daily battles earn points, which are exchanged for a gift and a letter. The letters make up three
// words.
struct EventWordCompletionInfo {
  static constexpr std::array MISSION_COUNTS{5, 5, 3, 3};  // battles for a point: world, league, defence, summon
  static constexpr std::array EXCHANGE_NEED_POINTS{1, 3, 1, 1};
  static constexpr std::array WORD_LETTER_COUNTS{7, 7, 6};

  int t_p = 0;                             // points
  int e_c = 0;                             // number of exchanges, and so of letters
  std::vector<int> w_c_l;                  // indices of the words whose reward was collected
  int d_w = 0, d_l = 0, d_d = 0, d_s = 0;  // today's battles
  FIELDS(t_p, e_c, w_c_l, d_w, d_l, d_d, d_s)

  void count(int world, int league, int defence, int summon);
  void beginDay() { d_w = d_l = d_d = d_s = 0; }
};

// The April Fools' event: a box that opens every few hours, and a gift for five battles of one mode.
struct EventFoolsDay {
  enum KIND : int { NONE = 0, WORLD = 1, LEAGUE = 2, SUMMON = 3, DEFENCE = 4 };
  static constexpr int battlesForGift = 5;

  int p_t = 0;       // seconds until the box opens
  KIND l = NONE;     // the mode whose battles count
  int l_p = 0;       // battles in that mode
  bool l_b = false;  // whether the gift was collected
  FIELDS(p_t, l, l_p, l_b)

  void setCount(KIND kind, int battles);
};
