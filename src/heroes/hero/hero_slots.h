// Shows a hero's equipment: the item in the colour of its rank, and the five mods.
//   { "name": "Slots", "use": "HeroSlots", "HeroSlots": { "itemClick": "X.OnClickItem", "modClick": "X.OnClickMod" } }
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "engine/scene/binding.h"

class HeroData;
class ModPanel;

class HeroSlots : public engine::Component {
  COMPONENT(HeroSlots, engine::Component)

  static constexpr int itemSlot = -1;  // slots of mods count from 0

  void SetData(const HeroData& hero);

  void OnClickItem() { callAll(itemClick); }
  void OnClickMod(int slot) { callAll(modClick, slot); }
  OPERATIONS(OnClickItem, OnClickMod)

  engine::Bindings itemClick, modClick;
  engine::Ref<engine::Graphic> ItemSlotRank;
  engine::Ref<engine::Image> ItemImage;
  engine::Ref<engine::Text> ItemSlotRankText, ItemName;
  std::vector<engine::Ref<ModPanel>> ModPanels;
  FIELDS(itemClick, modClick, ItemSlotRank, ItemImage, ItemSlotRankText, ItemName, ModPanels)
};
