// The screen that changes a line-up: the player selects a slot, then a hero in the list, and presses that hero again to
// put it into the slot.
#pragma once

#include <optional>
#include <string>

#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

class ChainAttackController;
class Hero3DViewer;
class HeroFace;
class HeroLineupPanel;
class HeroListForPanel;

class LineupView : public engine::Component {
  COMPONENT(LineupView, engine::Component)

  struct InitData {
    LineupManager::KIND LineupKind = LineupManager::WORLD;
    FIELDS(LineupKind)
  };
  static std::string BuildInitData(LineupManager::KIND kind);

  void OpenChainAttackSetting();
  void CloseChainAttackSetting();
  void OnClickChainAttackSetting();
  void OnClickToUpgrade();
  void OnClickBattleStart();
  OPERATIONS(OnClickChainAttackSetting, OnClickToUpgrade, OnClickBattleStart)

  engine::Ref<HeroListForPanel> HeroList;
  engine::Ref<Hero3DViewer> HeroViewer;
  engine::Ref<HeroLineupPanel> LineupPanel;
  engine::Ref<engine::Button> BattleStartButton;
  engine::Ref<ChainAttackController> chainAttackController;
  FIELDS(HeroList, HeroViewer, LineupPanel, BattleStartButton, chainAttackController)

  void onCreated() override;

 private:
  void InitAction(const std::string& data);
  void showSelectedSlot();
  void fillPanel();
  void SetNoticeText(const std::string& notice);  // empty: shows the chain attack
  void slotPressed(const engine::SharedRef<HeroData>& hero, int slot);
  void OnChangeSelectedHeroEvent(const engine::Ref<HeroFace>& hero_face);
  void OnDoubleClickHeroEvent();
  void lineupChanged();
  engine::SharedRef<HeroData> heroInSlot() const;  // the hero in the selected slot

  LineupManager::KIND lineupKind = LineupManager::WORLD;
  std::optional<int> lineupSelectedMemberIndex;
};
