// The battle screen: the one door through which the battle reaches its title bar, its menu and the heroes' slots.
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

  // Binds the screen to a kind of battle, which begins to set itself up.
  void Load(std::unique_ptr<BattleLoader::Loader> loader);
  // Without a unit or its data the slot is removed. Numbers beyond the slots are nobody's.
  void SetHero(const GameObject& unit, const engine::SharedRef<HeroData>& heroData, int heroNo);
  int GetFormation() const;
  void InitChainAttack();

  // The title bar.
  void InitSection(int count);
  void UpdateSectionUI(int count);  // from 1
  void UpdateWaveUI(int count);
  void UpdateTimer(float time);
  void InitMobInfo(const engine::Ref<StageUnitStatus>& status);
  void TurnOnMobInfo();
  void InitSummonParts(int count);
  void SetSummonPart(int index, const std::string& spritePath, const engine::Ref<StageUnitStatus>& status);
  void UpdateEnviroment(int kind);
  void InitPVPTitle(const std::string& blueName, const std::string& redName);
  void SetSyncText(int syncRate);

  // The menu.
  void ClickPauseButton();
  bool IsLockPauseButton() const;
  void ClickExitButton();
  void ClickQuestionExitButton();
  std::string exitQuestion() const;  // which that asks
  void ClickRetryButton();
  void PlayAutoRetry();
  std::string titleOfRun(int wins, int defeats) const;
  void ClickBatterySavingButton();
  void CloseSettingPanel();
  void CloseExitPopup();

  // The slots.
  void setBottomBarActive(bool active);
  void openHeroInfo(int index);  // or closes it, when it is that hero's
  void CloseHeroInfo();
  void RefreshBuffInfo();

  // Chain attacks. Of the three attackers the later ones may be none.
  void ShowChainAttackResultUI(const GameObject& actor1, const GameObject& actor2, const GameObject& actor3,
                               int damage1, int damage2, int damage3);
  void ShowChainAttackResultUISkip(const GameObject& actor1, const GameObject& actor2, const GameObject& actor3,
                                   int damage1, int damage2, int damage3);
  void SetDefaultSpeedAnimation();
  void HideChainAttackResultUI();
  void SetChainAttackResultUILayer(int layer);
  void SetChainButton(int index, std::function<void()> action);
  void TurnChainButton(int index);  // -1 lowers them all

  // Objects on the field to which heroes can be sent.
  void SetInteractionClickAction(const std::function<void(const engine::SharedRef<HeroData>&)>& action);
  void SetInteractionButton(bool isOn);
  void TurnInteractionMode(int index, bool isOn);

  GameObject bottomBar;
  std::vector<engine::Ref<BattleSlot>> battleSlot;  // by hero number; none once its place has proved empty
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
  int heroInfoIndex = -1;  // whose information is open
};
