// The page for push messages, which inform the player while the game is closed: one row for each kind.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class ImageToggleBtn;
struct PushChange;

class PushPage : public engine::Component {
  COMPONENT(PushPage, engine::Component)

  void changePush(int row);  // called after the switch of that row has changed
  OPERATIONS(changePush)
  static void storePush(const PushChange& reply, const engine::Ref<ImageToggleBtn>& toggle);

  GameObject Switches;
  FIELDS(Switches)

  void onCreated() override;

 private:
  std::vector<engine::Ref<ImageToggleBtn>> toggles;
};
