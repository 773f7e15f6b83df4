// The player's account.
#pragma once

#include <map>
#include <string>

#include "core/singleton.h"
#include "engine/base/date.h"

class UserData : public Singleton<UserData> {
  COMPONENT(UserData, Singleton<UserData>)

  std::string Nickname;  // empty until the login

  // The world map: how far the player is in each stage.
  std::map<int, int> StageNow;
  int GetStageNow(int stage_id) const;
  bool IsCompletedStage(int stage_id) const;

  engine::Date SuperPassTime;  // UTC
  bool ValidSuperPassTime() const { return engine::Date::utcNow() <= SuperPassTime; }
  int Gold = 0, Chip = 0, Ball = 0, BallSuper = 0;
  void DecGold(int amount) { Gold -= amount; }
};
