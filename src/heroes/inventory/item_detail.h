// The panel beside the items. Its third page shows the heroes that can carry the selected item.
#pragma once

#include "heroes/inventory/inventory_detail.h"

class ItemScript;

class HeroListForItemview : public engine::Component {
  COMPONENT(HeroListForItemview, engine::Component)

  void UpdateItemKind(const ItemScript& itemScript);

  GameObject Prototype, heroFaceContent;
  FIELDS(Prototype, heroFaceContent)
};

class ItemDetail : public InventoryDetail {
  COMPONENT(ItemDetail, InventoryDetail)

  void OnClickHero() { OnClickTab(heroTab); }
  // Asks the player first, and returns to the hero afterwards.
  void OnClickEquip() override;

  engine::Ref<HeroListForItemview> HeroListGroup;
  FIELDS(HeroListGroup)

 private:
  Piece::Kind kind() const override { return Piece::Kind::Item; }
  int wornId() const override;
  std::string showHeroPage(bool shown) override;
};
