// The five slots of a line-up, with its power and its formation. The list of formations opens in place of the slots.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

class HeroPRT;

class HeroLineupPanel : public engine::Component {
  COMPONENT(HeroLineupPanel, engine::Component)
  // `hero` is nullptr for an empty slot.
  using SlotAction = std::function<void(const engine::SharedRef<HeroData>& hero, int slot)>;
  using NoticeAction = std::function<void(const std::string& notice)>;  // empty text: the usual notice

  // Called again after every change of the line-up. The selected slot stays selected.
  void SetData(LineupManager::KIND new_kind, SlotAction click_action, NoticeAction notice_action);
  // Presses an empty slot. If all slots behind the first are filled, presses the first one, but only if `orFirst`.
  void SelectEmptySlot(bool orFirst);

  void OnClickSelectFormation();
  void OnClickFormation(int index);
  OPERATIONS(OnClickSelectFormation, OnClickFormation)
  void CloseFormationList();

  engine::Ref<engine::Text> LineupTitle, PowerText;
  GameObject infos;                       // parent of the cards
  GameObject FormationList;               // has a child for each formation
  std::vector<GameObject> FormationMini;  // by formation; each has a dot for each slot
  FIELDS(LineupTitle, PowerText, (infos, "Infos"), FormationList, FormationMini)

  void onCreated() override;
  void onEnabled() override;

 private:
  void select(int slot);
  void showPower();
  void upgraded(const engine::SharedRef<HeroData>&, bool) { showPower(); }
  void showFormation();
  void greyLockedFormations();

  LineupManager::KIND kind = LineupManager::WORLD;
  std::array<engine::Ref<HeroPRT>, LineupManager::MEMBEM_MAX> heroPRT;
  int selectedHeroPrtIndex = -1;
  NoticeAction noticeTextSettingAction = [](const std::string&) {};
};
