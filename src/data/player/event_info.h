// The events, as the server tells them.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/base/fields.h"

// One that runs.
struct EventList {
  enum EVENT_KIND { REVIEW = 1, PUSH = 2, WORD = 3, APRIL_FOOL = 4 };

  int id = 0;
  std::string s_t, e_t;  // its start and its end, in UTC
  FIELDS(id, s_t, e_t)
};

// The day's battles earn points, points are exchanged for a gift and a letter, and letters make three words.
struct EventWordCompletionInfo {
  static constexpr std::array MISSION_COUNTS{5, 5, 3, 3};  // battles for a point: world, league, defence, summon
  static constexpr std::array EXCHANGE_NEED_POINTS{1, 3, 1, 1};
  static constexpr std::array WORD_LETTER_COUNTS{7, 7, 6};

  int t_p = 0;                             // points
  int e_c = 0;                             // exchanges so far, and so letters
  std::vector<int> w_c_l;                  // the words whose reward is taken, from 0
  int d_w = 0, d_l = 0, d_d = 0, d_s = 0;  // today's battles
  FIELDS(t_p, e_c, w_c_l, d_w, d_l, d_d, d_s)

  void count(int world, int league, int defence, int summon);
  void beginDay() { d_w = d_l = d_d = d_s = 0; }
};

// A box that opens every few hours, and a gift for five battles of one mode.
struct EventFoolsDay {
  enum KIND : int { NONE = 0, WORLD = 1, LEAGUE = 2, SUMMON = 3, DEFENCE = 4 };
  static constexpr int battlesForGift = 5;

  int p_t = 0;       // seconds until the box opens
  KIND l = NONE;     // the mode that counts
  int l_p = 0;       // its battles
  bool l_b = false;  // the gift is taken
  FIELDS(p_t, l, l_p, l_b)

  void setCount(KIND kind, int battles);
};
