// Slot of one of the player's heroes at the lower edge of the battle screen: face, skills with their charge, hit
// points, buffs. Events of the hero's actor update these.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "core/base/game_object.h"

namespace BattleActor {
class Hero;
}
class BattleHeroInfo;
class HPBar;
class HeroData;
class HeroPRT;
class IBuff;
class SkillPanel;

class BattleSlot : public engine::Component {
  COMPONENT(BattleSlot, engine::Component)
  using Mark = engine::Ref<engine::Image>;
  using HeroAction = std::function<void(const engine::SharedRef<HeroData>&)>;

  void Init();
  // Assigns the slot's hero, once. Without a hero the slot is removed.
  void Load(const engine::Ref<BattleActor::Hero>& newHero);

  // A touch opens the hero's information. In interaction mode, in which the player chooses whom to send, it sends the
  // hero.
  static bool IsInteractionMode();
  void SetHeroInfoClickAction(std::function<void()> action);
  void SetInteractionClickAction(HeroAction action) { interactionAction = std::move(action); }
  void OnClick();
  OPERATIONS(OnClick)

  // Opens the information with the hero's buffs; nullopt closes it.
  void HeroInfo(std::optional<std::vector<std::shared_ptr<IBuff>>> buffs);
  void OnRefreshBuff();
  void SetChainButton(std::function<void()> action);
  void TurnChainButton(bool isOn);
  void TurnInteractionMode(bool isOn);

  engine::Ref<HeroPRT> heroPRT;
  engine::Ref<engine::Panel> frame;  // golden while a skill is ready
  engine::Ref<engine::Text> nameText;
  std::vector<engine::Ref<SkillPanel>> skillPanel;  // the fixed skill, and the selected one
  engine::Ref<HPBar> hpBar;
  Mark buff, buff_bw, debuff, debuff_bw, defenceBuff;
  std::vector<Mark> chain;  // by the hero's place in a chain attack
  engine::Ref<BattleHeroInfo> battleHeroInfo;
  engine::Ref<engine::Button> chainButton;
  GameObject interactionObject;
  engine::Ref<engine::Animator> animator, chainAnimator;
  engine::Ref<engine::Material> grayscale;
  FIELDS(heroPRT, frame, nameText, skillPanel, hpBar, buff, buff_bw, debuff, debuff_bw, defenceBuff, chain,
         battleHeroInfo, chainButton, interactionObject, animator, chainAnimator, grayscale)

  void onEnabled() override;

 private:
  void listen();
  void OnChangeCurrentHP(float now, float full);
  void OnDieEvent();
  void OnRevivalEvent();
  void OnChangeBattlePointEvent(int skill, int points);
  void OnChangeMaxBattlePointEvent(int skill, int max);
  void OnChangeBuffListEvent(bool existBuff, bool existDebuff);
  void OnchangeDefenceBuffEvent(int buffId);
  void showMarks();
  void showReadiness();

  engine::Ref<BattleActor::Hero> hero;
  std::function<void()> clickAction;
  HeroAction interactionAction;
  bool isDead = false;
  bool IsBuff = false, IsDeBuff = false;  // as last reported; a death only hides the marks
  bool hasDefenceBuff = false;
  bool isChainButtonOn = false;
  engine::SequenceHandle infoLeaving, chainButtonLeaving;
};
