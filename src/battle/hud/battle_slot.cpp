/*
 * Keeps one hero's slot in step with its actor and turns touches into actions. Load binds the slot
 * to a hero and fills the parts that stay fixed; after that the actor's events reach the private
 * handlers, which store flags such as isDead and IsBuff and redraw through showMarks and
 * showReadiness. The hero's information and the chain button close in two stages: a sequence plays
 * the animation, then disables the part. The handle of that sequence is kept, so that reopening
 * can stop it.
 */
#include "battle/hud/battle_slot.h"

#include "battle/flow/current_battle.h"
#include "battle/hud/battle_actor.h"
#include "battle/hud/battle_hero_info.h"
#include "battle/hud/hp_bar.h"
#include "battle/hud/skill_panel.h"
#include "battle/interaction/interaction_manager.h"
#include "core/assets/resources.h"
#include "data/player/hero_data.h"
#include "data/tables/defence_buff_script.h"
#include "engine/motion/animator.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/panel.h"
#include "engine/ui/text.h"
#include "heroes/hero_prt.h"

using namespace engine;

REGISTER(BattleSlot)

namespace {

// Takes its arguments by value, because the sequence goes on after the caller has returned. A
// normalized time of 1 means that the state has played through once.
Sequence leave(Ref<Animator> animator, const char* state, GameObject part) {
  animator->play(state);
  co_await until([animator] { return animator->normalizedTime() >= 1; });
  part->setActive(false);
}

}  // namespace

void BattleSlot::Init() {
  interactionObject->setActive(false);
  hpBar->SwitchLifeText(true);
  // No buff has been reported yet, so this shows the two "bw" marks and hides the others.
  showMarks();
}

// Hides parts that were closed while the bar was hidden, because their closing animation couldn't run.
void BattleSlot::onEnabled() {
  battleHeroInfo->object().setActive(battleHeroInfo->isActive);
  chainButton->object().setActive(isChainButtonOn);
}

void BattleSlot::Load(const Ref<BattleActor::Hero>& newHero) {
  // Comes before the test for a missing hero, so a later call can neither replace the hero, remove
  // the slot nor register the listeners twice.
  if (hero) return;
  if (!newHero) return destroy(object());
  hero = newHero;
  const SharedRef<HeroData>& data = hero->GetHeroData();
  heroPRT->SetData(data, true);
  nameText->setText(data->GetName(true));
  skillPanel[0]->SetData(data->GetFixedSkill(), true);
  skillPanel[1]->SetData(data->GetSelectedSkill(), true);
  if (!hero->HasSelectedSkill()) skillPanel[1]->SetLock();
  // Lights one place by the hero's chain_kind, which counts from 1: kind 2 turns on chain[1] only.
  // A kind of 0 or beyond the list leaves all places off.
  for (int i = 0; i < int(chain.size()); ++i)
    chain[std::size_t(i)]->object().setActive(i + 1 == int(data->UNIT_SCRIPT->chain_kind));
  listen();
}

void BattleSlot::listen() {
  hero->OnDieEvent.add(this, &BattleSlot::OnDieEvent);
  hero->OnRevivalEvent.add(this, &BattleSlot::OnRevivalEvent);
  hero->OnChangeBattlePointEvent.add(this, &BattleSlot::OnChangeBattlePointEvent);
  hero->OnChangeMaxBattlePointEvent.add(this, &BattleSlot::OnChangeMaxBattlePointEvent);
  hero->OnChangeBuffListEvent.add(this, &BattleSlot::OnChangeBuffListEvent);
  hero->OnChangeCurrentHP.add(this, &BattleSlot::OnChangeCurrentHP);
  hero->OnChangeDefenceBuffEvent.add(this, &BattleSlot::OnchangeDefenceBuffEvent);
  // Single buffs go straight to the information panel. The slot itself only keeps whether there is
  // a buff or a debuff, from OnChangeBuffListEvent.
  hero->onAddBuffEvent.add(battleHeroInfo.get(), &BattleHeroInfo::AddBuff);
  hero->onRemoveBuffEvent.add(battleHeroInfo.get(), &BattleHeroInfo::RemoveBuff);
}

bool BattleSlot::IsInteractionMode() {
  const Ref<InteractionManager> interactions = battle::hub()->interactionManager;
  return interactions && interactions->IsInteractionMode();
}

// An empty action disables the slot's button. The test reads the member, because `action` has
// already been moved from.
void BattleSlot::SetHeroInfoClickAction(std::function<void()> action) {
  clickAction = std::move(action);
  object().get<Button>()->setInteractable(bool(clickAction));
  heroPRT->SetClickAction({});
}

// The two modes don't fall back on each other: in interaction mode a slot without
// interactionAction, such as that of a hero who has died, ignores the touch instead of opening the
// information.
void BattleSlot::OnClick() {
  if (!hero) return;
  if (!IsInteractionMode()) {
    if (clickAction) clickAction();
  } else if (interactionAction) {
    interactionAction(hero->GetHeroData());
  }
}

// Returns if the panel is already in the requested state, so passing new buffs to an open panel
// changes nothing; OnRefreshBuff is for that. Opening is also refused while the chain button is
// on.
void BattleSlot::HeroInfo(std::optional<std::vector<std::shared_ptr<IBuff>>> buffs) {
  if (buffs.has_value() == battleHeroInfo->isActive) return;
  if (!buffs) {
    battleHeroInfo->HideHeroInfo();
    infoLeaving = start(leave(animator, "BattleSlotDown", battleHeroInfo->object()));
  } else if (!isChainButtonOn) {
    // A closing sequence that is still waiting would otherwise disable the panel just after it was
    // reopened.
    infoLeaving.stop();
    battleHeroInfo->object().setActive(true);
    battleHeroInfo->ShowHeroInfo(*hero->GetHeroData(), *buffs);
    animator->play("BattleSlotUp");
  }
}

void BattleSlot::OnRefreshBuff() {
  if (battleHeroInfo->isActive) battleHeroInfo->RefreshBuff();
}

void BattleSlot::SetChainButton(std::function<void()> action) { chainButton->clicked.add(std::move(action)); }

void BattleSlot::TurnChainButton(bool isOn) {
  // A repeated call with the same value ends here, so the animation doesn't start again.
  if (std::exchange(isChainButtonOn, isOn) == isOn) return;
  // Takes effect at once, so the button can't be pressed while its closing animation plays.
  chainButton->setInteractable(isOn);
  if (!isOn) {
    chainButtonLeaving = start(leave(chainAnimator, "ChainButtonDown", chainButton->object()));
    return;
  }
  chainButtonLeaving.stop();
  chainButton->object().setActive(true);
  chainAnimator->play("ChainButtonUp");
}

void BattleSlot::TurnInteractionMode(bool isOn) { interactionObject->setActive(isOn); }

void BattleSlot::OnChangeCurrentHP(float now, float full) { hpBar->UpdateHP(now, full); }

void BattleSlot::OnDieEvent() {
  isDead = true;
  interactionAction = {};  // even a revived hero can't be sent again
  heroPRT->SetBlackAndWhite(grayscale);
  for (const Ref<SkillPanel>& skill : skillPanel) skill->SetBlackAndWhite(grayscale);
  showMarks();
  showReadiness();
}

// IsBuff, IsDeBuff and hasDefenceBuff are also updated while the hero is dead, so showMarks brings
// back the latest state and not the one at death.
void BattleSlot::OnRevivalEvent() {
  isDead = false;
  heroPRT->SetNormal();
  for (const Ref<SkillPanel>& skill : skillPanel) skill->SetNormal();
  showMarks();
  showReadiness();
}

void BattleSlot::OnChangeBattlePointEvent(int skill, int points) {
  skillPanel[std::size_t(skill)]->SetBattlePoint(points);
  showReadiness();
}

void BattleSlot::OnChangeMaxBattlePointEvent(int skill, int max) {
  skillPanel[std::size_t(skill)]->SetMaxBattlePoint(max);
}

void BattleSlot::OnChangeBuffListEvent(bool existBuff, bool existDebuff) {
  IsBuff = existBuff;
  IsDeBuff = existDebuff;
  showMarks();
}

// Shows a mark for a defence card, unless the card acts only once.
void BattleSlot::OnchangeDefenceBuffEvent(int buffId) {
  // An id of 0 means that there is no card. A missing row has the same result: the mark is hidden.
  const TableRow<DefenceBuffScript> card = buffId != 0 ? DefenceBuffScript::GET_DEFENCE_BUFF(buffId) : nullptr;
  hasDefenceBuff = card && card->type != DefenceBuffScript::ONCE;
  if (hasDefenceBuff) defenceBuff->setSprite(Resources::Load<Sprite>("defence/d_buff_" + std::to_string(card->sort)));
  showMarks();
}

// While the hero lives, exactly one mark of each pair is visible: the coloured one or its "bw"
// twin. Death hides all five marks, but the chain place stays visible and turns grey.
void BattleSlot::showMarks() {
  buff->object().setActive(!isDead && IsBuff);
  buff_bw->object().setActive(!isDead && !IsBuff);
  debuff->object().setActive(!isDead && IsDeBuff);
  debuff_bw->object().setActive(!isDead && !IsDeBuff);
  defenceBuff->object().setActive(!isDead && hasDefenceBuff);
  for (const Mark& place : chain) place->setMaterial(isDead ? grayscale : nullptr);
}

// One ready skill is enough for the highlighted frame.
void BattleSlot::showReadiness() {
  frame->setStyle(skillPanel[0]->IsReady() || skillPanel[1]->IsReady() ? "slotReady" : "slot");
}
