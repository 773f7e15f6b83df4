// What the player wants to be told of while the game is closed: a row for each kind.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class ImageToggleBtn;
struct PushChange;

class PushPage : public engine::Component {
  COMPONENT(PushPage, engine::Component)

  void changePush(int row);  // whose switch has just changed
  OPERATIONS(changePush)
  static void storePush(const PushChange& reply, const engine::Ref<ImageToggleBtn>& toggle);

  GameObject Switches;
  FIELDS(Switches)

  void onCreated() override;

 private:
  std::vector<engine::Ref<ImageToggleBtn>> toggles;
};
