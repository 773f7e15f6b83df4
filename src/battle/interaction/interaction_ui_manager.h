// The small map on which the player sends heroes to the crystals. The battle runs slower while it is open.
#pragma once

#include <functional>
#include <vector>

#include "core/base/game_object.h"

class HeroData;
class InteractionHandler;

// A crystal on this map, with its buff and the portraits of the heroes at work.
class InteractionUIObject : public engine::Component {
  COMPONENT(InteractionUIObject, engine::Component)

  GameObject selectedImage, heroSet;
  std::vector<engine::Ref<engine::Button>> heroes;  // each in a parent object that is shown or hidden
  engine::Ref<engine::Image> objectImage;
  FIELDS(selectedImage, heroSet, heroes, objectImage)

  void SetData(bool isSelected, const engine::Ref<InteractionHandler>& handler, std::function<void(int)> clickAction);
  void SetSelected(bool isSelected);
  void SetEffect(int index);
  void RefreshHeroes();
  void animateLeaving(int portrait);  // call this before the hero is removed from the crystal's list

  void ClickPortrait(int portrait);
  OPERATIONS(ClickPortrait)

 private:
  void showFallen();
  void showPortrait(engine::Button& portrait, const HeroData& hero) const;
  engine::Sequence refreshAfter(float realTime);

  engine::Ref<InteractionHandler> interactionHandler;
  std::function<void(int)> heroClickAction;
  GameObject objectEffect;
  engine::SequenceHandle leaving;  // while this runs, the portraits differ from the crystal's list
};

class InteractionUIManager : public engine::Component {
  COMPONENT(InteractionUIManager, engine::Component)

  std::vector<engine::Ref<InteractionUIObject>> interactionObjects;  // by slot
  FIELDS(interactionObjects)

  void OpenUI(int slot);  // -1: chooses a crystal by itself
  void CloseUI();
  void ClickInteractionObject(int slot);
  OPERATIONS(OpenUI, CloseUI, ClickInteractionObject)

  // Sends a hero to the selected crystal, also from another one. A hero that is at the selected crystal already leaves
  // it.
  void ClickHero(const engine::SharedRef<HeroData>& hero);
  void RemoveWorkingHero(const engine::SharedRef<HeroData>& hero, int slot);
  void RemoveWorkingHero(int portrait, int slot);
  void SetInteractionObjectEffect(int slot, int index);
  void RefreshUI(int slot) { shownAt(slot)->RefreshHeroes(); }
  void RefreshRemoveHero(int slot, int portrait) { shownAt(slot)->animateLeaving(portrait); }

  int selectedIndex = -1;

 private:
  void InitUI();
  void SetTime();
  int GetRandomIndex() const;
  void AddWorkingHero(const engine::SharedRef<HeroData>& hero);
  int slotCount() const { return int(interactionObjects.size()); }
  engine::Ref<InteractionUIObject> shownAt(int slot) const;

  engine::SequenceHandle closing;
};
