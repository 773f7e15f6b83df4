// Crystals on the field, to which the player can send heroes. Each gives the party a buff when it falls, and the last
// one weakens the boss. Who is sent is no command: a battle log holds only what comes of it.
#pragma once

#include <map>
#include <vector>

#include "battle/interaction/interaction_effect.h"
#include "battle/units/units.h"

class InteractionHandler;
class InteractionUIManager;
class StageAIHandler;

class InteractionManager : public engine::Component {
  COMPONENT(InteractionManager, engine::Component)

  void InitInteraction();
  void AddInteractionObject(const GameObject& unit) { interactions.push_back(unit); }
  void SetInteracionEffect();  // once all are there

  bool IsInteractionMode() const;  // the player is choosing whom to send
  void OpenInteractionUI(const InteractionHandler& handler);
  void CloseInteractionUI();
  void toggleInteractionUI();

  // Slots are quadrants: far left, far right, near left, near right. None for an empty one.
  engine::Ref<InteractionHandler> GetInteractionHandler(int slot) const;
  void RemoveAttackerOnDie(const engine::Ref<StageAIHandler>& hero);
  void CheckAllObjectsDeath();

  void onFrame() override;

 private:
  int freeSlot(int wanted) const;
  bool mayOpen() const;

  static constexpr auto kind = InteractionEffect::INTERACTION_KIND::TOMBSTONE;
  Units interactions;  // until they have their handler
  engine::Ref<InteractionUIManager> interactionUIManager;
  std::map<int, engine::Ref<InteractionHandler>> interactionHandlers;  // by slot
  InteractionEffect interactionEffect;                                 // when all have fallen
  bool isAllClear = false;
};

// On each of them.
class InteractionHandler : public engine::Component {
  COMPONENT(InteractionHandler, engine::Component)

  using Hero = engine::Ref<StageAIHandler>;

  void InitInteraction(int slot);
  void SetRandomEffect(InteractionEffect::INTERACTION_KIND kind, int index);

  void AddInteractionAttackers(const Hero& hero);
  void RemoveInteractionAttacker(Hero hero);
  bool IsInteractionAttacker(const Hero& hero) const;
  const std::vector<Hero>& GetAttackers() const { return interactionAttackerAIHandlers; }  // as they were sent

  bool IsDie() const;
  void CheckDie(const GameObject& attacker, int damage);  // takes the blow that ends it
  void PlayDeath();

  int interactionUIIndex = 0;  // its slot
  InteractionEffect interactionEffect;

 private:
  void RemoveAllInteractionAttacker();

  std::vector<Hero> interactionAttackerAIHandlers;
  GameObject idleEffect;
};
