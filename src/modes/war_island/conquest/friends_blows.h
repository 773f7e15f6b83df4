// Who fights the same boss, and what each has just struck. A friend has a plate at the screen's right edge, where
// nobody speaks and no numbers fly, for as long as he strikes.
#pragma once

#include <map>
#include <string>

#include "core/base/game_object.h"

class FriendsBlows : public engine::Component {
  COMPONENT(FriendsBlows, engine::Component)

  GameObject Plate;  // what the others are copied from
  FIELDS(Plate)

  void show(const std::string& nickname, int wounds);

  void onFrame() override;

 private:
  struct Friend {
    GameObject plate;
    float quietFor = 0;  // seconds
  };
  GameObject makePlate(const std::string& nickname) const;

  std::map<std::string, Friend> friends;
};
