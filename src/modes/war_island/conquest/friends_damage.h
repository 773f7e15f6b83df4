// Shows the friends who are fighting the same boss, and the damage of their last hits. Each has a plate at the right
// edge of the screen, where it covers no speech bubbles or damage numbers. It is hidden when the hits stop.
#pragma once

#include <map>
#include <string>

#include "core/base/game_object.h"

class FriendsDamage : public engine::Component {
  COMPONENT(FriendsDamage, engine::Component)

  GameObject Plate;  // template of the plates
  FIELDS(Plate)

  void show(const std::string& nickname, int damage);

  void onFrame() override;

 private:
  struct Friend {
    GameObject plate;
    float quietFor = 0;  // seconds since the last hit
  };
  GameObject makePlate(const std::string& nickname) const;

  std::map<std::string, Friend> friends;
};
