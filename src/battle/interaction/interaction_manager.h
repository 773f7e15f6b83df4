// Crystals on the battlefield, which the player can send heroes to destroy. Each gives the party a buff when it is
// destroyed, and the last one weakens the boss. Sending a hero isn't a command: the battle log has only its results.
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
  void SetInteracionEffect();  // call this once all crystals are placed

  bool IsInteractionMode() const;  // whether the player is choosing heroes to send
  void OpenInteractionUI(const InteractionHandler& handler);
  void CloseInteractionUI();
  void toggleInteractionUI();

  // Slots are quadrants: far left, far right, near left, near right. nullptr for an empty slot.
  engine::Ref<InteractionHandler> GetInteractionHandler(int slot) const;
  void RemoveAttackerOnDie(const engine::Ref<StageAIHandler>& hero);
  void CheckAllObjectsDeath();

  void onFrame() override;

 private:
  int freeSlot(int wanted) const;
  bool mayOpen() const;

  static constexpr auto kind = InteractionEffect::INTERACTION_KIND::TOMBSTONE;
  Units interactions;  // the crystals, until they have their handlers
  engine::Ref<InteractionUIManager> interactionUIManager;
  std::map<int, engine::Ref<InteractionHandler>> interactionHandlers;  // by slot
  InteractionEffect interactionEffect;                                 // given when all crystals are destroyed
  bool isAllClear = false;
};

// Component of each crystal.
class InteractionHandler : public engine::Component {
  COMPONENT(InteractionHandler, engine::Component)

  using Hero = engine::Ref<StageAIHandler>;

  void InitInteraction(int slot);
  void SetRandomEffect(InteractionEffect::INTERACTION_KIND kind, int index);

  void AddInteractionAttackers(const Hero& hero);
  void RemoveInteractionAttacker(Hero hero);
  bool IsInteractionAttacker(const Hero& hero) const;
  // Returns the heroes at work on this crystal, in the order in which they were sent.
  const std::vector<Hero>& GetAttackers() const { return interactionAttackerAIHandlers; }

  bool IsDie() const;
  void CheckDie(const GameObject& attacker, int damage);  // takes the hit that destroys the crystal
  void PlayDeath();

  int interactionUIIndex = 0;  // slot of the crystal
  InteractionEffect interactionEffect;

 private:
  void RemoveAllInteractionAttacker();

  std::vector<Hero> interactionAttackerAIHandlers;
  GameObject idleEffect;
};
