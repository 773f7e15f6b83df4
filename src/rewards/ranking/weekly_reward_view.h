// The rewards of the week and the month. So far only how to ask for them.
#pragma once

#include <string>

class WeeklyRewardView {
 public:
  // `sort`: 0 weekly, 1 monthly.
  static std::string BuildInitData(int sort, int kind, int id);
};
