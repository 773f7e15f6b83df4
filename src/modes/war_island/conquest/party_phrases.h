// The phrases that can be called to one's friends from a conquest's battle. The list drops down from the battle menu's
// speech bubble, and leads on to the world chat.
#pragma once

#include "core/base/game_object.h"

class PartyPhrases : public engine::Component {
  COMPONENT(PartyPhrases, engine::Component)

  GameObject Phrase;  // what the others are copied from
  GameObject WorldChat;
  FIELDS(Phrase, WorldChat)

  void OnClickWorldChat();
  OPERATIONS(OnClickWorldChat)

  void onCreated() override;

 private:
  void say(int id);
};
