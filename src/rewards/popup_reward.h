// Turns over the cards of a reward that is credited already. So far there is no such popup.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/records/record_types.h"
#include "engine/scene/scene_object.h"

struct PopupRewardItem {
  struct Reward {
    RecordTypes::Kind type = RecordTypes::Kind::Gold;
    int value = 0;  // the amount, or the id
  };
  static Reward GET_REWARD(RecordTypes::Kind type, int value) { return {type, value}; }
};

class PopupReward {
 public:
  using ResourceType = RecordTypes::Kind;
  enum class OpenType {
    ball = 0,
    ball_super = 1,
    leagueBox = 2,
    clan_attendance = 3,
    clan_mission = 4,
    exploration = 5,
    fellowship = 6,
    world_event_ball = 7,
    AprilFool = 8,
  };

  // One card or three. `resultAction` runs when the player has seen them; without a popup that is at once.
  static void OPEN(const GameObject& /*parent*/, OpenType /*openType*/, bool /*isAuto*/,
                   const std::string& /*ballText*/, const std::vector<PopupRewardItem::Reward>& /*itemList*/,
                   const std::function<void()>& resultAction) {
    if (resultAction) resultAction();
  }
};
