// The inventory of mods. Its last tab lists the super mods.
#pragma once

#include "heroes/inventory/inventory_view.h"

class ModDetail;
class ModRecommendPopup;

class ModView : public InventoryView {
  COMPONENT(ModView, InventoryView)

  static std::string BuildInitData(int hero_id, int mod_index) {
    return std::to_string(hero_id) + "," + std::to_string(mod_index);
  }
  void InitAction(const std::string& data) override;
  bool isSlotFilled() const;  // whether a hero is being equipped whose selected slot has a mod

  void OnClickNewMods() { OnClickTab(newTab); }
  void OnClickSuperMods();
  void OnClickRecommendView();
  OPERATIONS(OnClickNewMods, OnClickSuperMods, OnClickRecommendView)

  GameObject modRecommendButton;
  engine::Ref<ModRecommendPopup> modRecommendPopup;
  FIELDS(modRecommendButton, modRecommendPopup)

  void onCreated() override;

 private:
  Piece::Kind kind() const override { return Piece::Kind::Mod; }
  void captionDivisions() override;
  void showDivision(int division) override;
  void sort(std::vector<int>& ids) const override;
  void afterEquip() override;

  ModDetail& detail() const;
};
