// The battle screen. Gives the battle access to the title bar, the menu and the heroes' slots.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/base/game_object.h"

namespace BattleLoader {
class Loader;
}
class BattleActors;
class BattleMenu;
class BattleSlot;
class BattleTitle;
class ChainAttackResultUI;
class HeroData;
class StageUnitStatus;

class BattleManager : public engine::Component {
  COMPONENT(BattleManager, engine::Component)

  BattleManager();
  ~BattleManager() override;

  // Connects the screen with the kind of battle that `loader` describes, and begins to set up that battle.
  void Load(std::unique_ptr<BattleLoader::Loader> loader);
  // Assigns a hero to a slot. Without a unit or its data the slot is removed. Numbers without a slot are ignored.
  void SetHero(const GameObject& unit, const engine::SharedRef<HeroData>& heroData, int heroNo);
  int GetFormation() const;
  void InitChainAttack();

  // ---- Title bar
  void InitSection(int count);
  void UpdateSectionUI(int count);  // number of the section, from 1
  void UpdateWaveUI(int count);
  void UpdateTimer(float time);
  void InitMobInfo(const engine::Ref<StageUnitStatus>& status);
  void TurnOnMobInfo();
  void InitSummonParts(int count);
  void SetSummonPart(int index, const std::string& spritePath, const engine::Ref<StageUnitStatus>& status);
  void UpdateEnviroment(int kind);
  void InitPVPTitle(const std::string& blueName, const std::string& redName);
  void SetSyncText(int syncRate);

  // ---- Menu
  void ClickPauseButton();
  bool IsLockPauseButton() const;
  void ClickExitButton();
  void ClickQuestionExitButton();
  void ClickRetryButton();
  void PlayAutoRetry();
  std::string titleOfRun(int wins, int defeats) const;
  void ClickBatterySavingButton();
  void CloseSettingPanel();
  void CloseExitPopup();

  // ---- Slots
  void setBottomBarActive(bool active);
  void openHeroInfo(int index);  // closes the hero's information if it is already open
  void CloseHeroInfo();
  void RefreshBuffInfo();

  // Chain attacks. `actor2` and `actor3` may be nullptr.
  void ShowChainAttackResultUI(const GameObject& actor1, const GameObject& actor2, const GameObject& actor3,
                               int damage1, int damage2, int damage3);
  void ShowChainAttackResultUISkip(const GameObject& actor1, const GameObject& actor2, const GameObject& actor3,
                                   int damage1, int damage2, int damage3);
  void SetDefaultSpeedAnimation();
  void HideChainAttackResultUI();
  void SetChainAttackResultUILayer(int layer);
  void SetChainButton(int index, std::function<void()> action);
  void TurnChainButton(int index);  // -1 hides all of them

  // ---- Interaction: objects on the field to which heroes can be sent
  void SetInteractionClickAction(const std::function<void(const engine::SharedRef<HeroData>&)>& action);
  void SetInteractionButton(bool isOn);
  void TurnInteractionMode(int index, bool isOn);

  GameObject bottomBar;
  std::vector<engine::Ref<BattleSlot>> battleSlot;  // by hero number; nullptr for an empty place in the line-up
  engine::Ref<BattleActors> battleActors;
  engine::Ref<BattleMenu> battleMenu;
  engine::Ref<BattleTitle> battleTitle;
  engine::Ref<engine::Button> closeInfoButton;
  engine::Ref<ChainAttackResultUI> chainAttackResultUI;

  void onCreated() override;

 private:
  engine::Ref<BattleSlot> slot(int index) const;
  template <class Visit>
  void forEachSlot(Visit visit) const;

  std::unique_ptr<BattleLoader::Loader> battleLoader;
  int heroInfoIndex = -1;  // slot whose information is open; -1: none
};
