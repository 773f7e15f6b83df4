// Objects on the field to which the player can send heroes. So far they stand there and nobody is sent.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"

class StageAIHandler;

class InteractionManager : public engine::Component {
  COMPONENT(InteractionManager, engine::Component)

  void InitInteraction() { objects.clear(); }
  void AddInteractionObject(const GameObject& unit) { objects.push_back(unit); }
  void SetInteracionEffect();  // once all are there

  bool IsInteractionMode() const { return false; }  // the player is choosing whom to send
  void CloseInteractionUI() {}
  void RemoveAttackerOnDie(const engine::Ref<StageAIHandler>&) {}

 private:
  Units objects;
};

// On each of them.
class InteractionHandler : public engine::Component {
  COMPONENT(InteractionHandler, engine::Component)

  void CheckDie(const GameObject& attacker, int damage);  // takes the blow that ends it
  void PlayDeath() {}                                     // it gives nothing yet
};
