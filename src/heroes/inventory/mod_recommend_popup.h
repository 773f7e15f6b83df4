// Popup in which the librarian asks what a hero's slot should do, and recommends the best mod for it from the
// inventory.
#pragma once

#include <functional>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "data/tables/buff_script.h"

class HeroData;
class ModPanel;
class ModScript;

// Returns a mod of another division if the player has none of this one; nullptr if no mod fits into the slot.
TableRow<ModScript> bestModFor(const HeroData& hero, int slot, BuffScript::DIVISION division);

class ModRecommendPopup : public engine::Component {
  COMPONENT(ModRecommendPopup, engine::Component)

  enum VIEW_KIND { SELECT_DIVISION = 0, MOD_RECOMMEND = 1, NO_RECOMMEND = 2, NO_MOD = 3 };
  using EquipAction = std::function<void(const ModScript& mod)>;

  void OpenPopup(int hero, int slot, EquipAction action);
  void ClickModDivision(int i);
  void OnClickEquip();
  void ClosePopup();
  OPERATIONS(ClickModDivision, OnClickEquip, ClosePopup)

  engine::Ref<engine::Text> luluSpeech, modBuffText;
  engine::Ref<ModPanel> modPanel;
  GameObject SelectDivision, Mod, NoMod, YesNoButton, OKButton;
  FIELDS(luluSpeech, modBuffText, modPanel, SelectDivision, Mod, NoMod, YesNoButton, OKButton)

 private:
  void SetView(VIEW_KIND view, const char* speech);
  void SetRecommend(const TableRow<ModScript>& mod, BuffScript::DIVISION division);
  void showMod(const ModScript& mod);

  engine::SharedRef<HeroData> heroData;
  int modSlotIndex = 0;
  TableRow<ModScript> recommendMod;
  EquipAction equipAction;
};
