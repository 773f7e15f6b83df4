#include "battle/flow/stage_hero_manager.h"

#include <algorithm>

#include "battle/ai/skill_range_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/buff_manager.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/battle_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "core/sound/sound_manager.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"

using namespace engine;
using namespace battle;

REGISTER(StageHeroManager)

namespace {

constexpr float interfaceDelay = 1.5f;  // seconds from the beginning of the entrance until the clock runs

// Shows a copy of the effect that destroys itself after the effect's duration.
GameObject showEffect(const GameObject& effect, const GameObject& hero) {
  if (!effect) return nullptr;
  const GameObject shown = copy(effect, Place{hero->position()}, hero->parent());
  shown->setActive(true);
  if (const Ref<FxEffect> fx = effect->get<FxEffect>(); fx && fx->_totalTime != 0) destroyAfter(shown, fx->_totalTime);
  return shown;
}

}  // namespace

void StageHeroManager::init() {
  heros.clear();
  heroStatus.clear();
}

void StageHeroManager::setHeros(const GameObject& g, int) {
  heros.push_back(g);
  if (g) heroStatus.push_back(g->get<StageUnitStatus>());
}

int StageHeroManager::getHeroNo(const GameObject& g) const {
  const auto slot = std::ranges::find(heros, g);
  return g && slot != heros.end() ? int(slot - heros.begin()) : -1;
}

bool StageHeroManager::checkHeroDebuffMove(int index) const {
  const GameObject hero = heros.at(std::size_t(index));
  return hero && hero->get<StageAnimationHandler>()->isDebuffMove();
}

bool StageHeroManager::isSkillOK() const { return !play()->isOver; }

bool StageHeroManager::CheckBlueDefeat() const {
  return std::ranges::none_of(heroStatus, [](const Ref<StageUnitStatus>& hero) {
    return hero && hero->getUnit()->kind == Unit::KIND::HERO && !hero->isEnd();
  });
}

Units StageHeroManager::GetChainAttackers(std::span<const int> ids, bool, LineupManager::ENEMY) const {
  return attackersAmong(heros, ids);
}

Units StageHeroManager::attackersAmong(const Units& side, std::span<const int> ids) {
  Units attackers;
  for (const int id : ids) {
    const auto hero = std::ranges::find_if(
        side, [id](const GameObject& one) { return one && one->get<StageUnitStatus>()->getUnit()->id == id; });
    attackers.push_back(hero == side.end() ? nullptr : *hero);
  }
  return attackers;
}

Units StageHeroManager::party() const {
  Units all = heros;
  all.push_back(resourcemanager->unitController->GetLinkUnit());
  std::erase(all, nullptr);
  return all;
}

void StageHeroManager::playHeroScene() {
  const float entrance = HeroAppear();
  play()->StartPlay(entrance);
  after(entrance, &StageHeroManager::SetDefaultHP);
  after(interfaceDelay, &StageHeroManager::SetOnUI);
}

void StageHeroManager::playHeroSceneDelay() {
  play()->StartPlay(0);
  after(interfaceDelay, &StageHeroManager::SetDefaultHP);
  after(interfaceDelay, &StageHeroManager::SetOnUI);
}

float StageHeroManager::HeroAppear() {
  float longest = 0;
  for (const GameObject& hero : party()) {
    const float entrance = PlayHeroAppearAndAni(hero);
    longest = std::max(longest, entrance);
    start(EndHeroMove(hero, entrance));
  }
  return longest;
}

Sequence StageHeroManager::EndHeroMove(GameObject hero, float time) {
  hero->get<StageAIHandler>()->StartShadow();
  co_await seconds(time);
  if (!hero) co_return;
  hero->get<StageAnimationHandler>()->playIdle();
  hero->get<StageAIHandler>()->StartHP();
}

// Skips dead heroes: with hit points they would count as fighting.
void StageHeroManager::SetDefaultHP() {
  for (const GameObject& hero : party()) {
    const Ref<StageUnitStatus> status = hero->get<StageUnitStatus>();
    if (status->isDie()) continue;
    hero->get<ConditionBuffManager>()->RefreshConditionBuff();
    status->curHp = status->GetBaseHP();
    status->UpdateHP();
  }
}

void StageHeroManager::SetOnUI() {
  resourcemanager->BattleUICanvas->setEnabled(true);
  resourcemanager->HeroHPUICanvas->setActive(true);
  resourcemanager->gameTimeManager->StartBattle();
}

void StageHeroManager::PlayHeroAppear(const GameObject& hero) {
  showEffect(resourcemanager->AppearEffect, hero);
  resourcemanager->soundMananger->PlayUISound(SoundManager::end_hero_down);
  hero->setActive(true);
}

float StageHeroManager::PlayHeroAppearAndAni(const GameObject& hero) {
  hero->setActive(true);
  return hero->get<StageAnimationHandler>()->playComeScale(0);
}

void StageHeroManager::PlayHeroExit(const GameObject& hero) {
  if (const GameObject effect = showEffect(resourcemanager->ExitEffect, hero)) {
    effect->setLocalRotation(hero->localRotation());
    effect->setLocalScale(hero->localScale());
  }
  resourcemanager->soundMananger->PlayUISound(SoundManager::end_hero_up);
  hero->setActive(false);
}

void StageHeroManager::ChangeHero(const GameObject& unit, bool isIn, bool isCenter) {
  Command::send(object(), commands::HeroChange{
                              .hero = unit, .isIn = isIn, .place = play()->GetRandomPosition(unit, isIn, isCenter)});
}

void StageHeroManager::commandChangeHero(const commands::HeroChange& change) {
  if (!change.hero || play()->isOver) return;
  if (change.isIn)
    start(PlayChangeHeroIn(change.hero, change.place));
  else
    changeHeroOut(change.hero);
}

void StageHeroManager::changeHeroOut(const GameObject& hero) {
  hero->get<StageAIHandler>()->initUnitState();
  PlayHeroExit(hero);
  if (const Ref<HeroStateManager> gauge = hero->get<HeroStateManager>()) gauge->TurnOffHP();
  resourcemanager->buffmanager->removeExceptionPassiveBuff(hero);
  resourcemanager->buffmanager->RemoveExceptionActiveBuff(hero);
  resourcemanager->skillrangemanager->RemoveRange(hero);
}

Sequence StageHeroManager::PlayChangeHeroIn(GameObject hero, Vec3 position) {
  hero->setPosition(position);
  hero->get<StageAIHandler>()->Warp(position);
  PlayHeroAppear(hero);
  co_await seconds(PlayHeroAppearAndAni(hero));
  if (!hero || play()->isOver || hero->get<StageUnitStatus>()->isDie()) co_return;

  const Ref<StageAIHandler> ai = hero->get<StageAIHandler>();
  ai->initUnitState();
  ai->startAI();
  hero->get<StageBuffHandler>()->addUnitBuff(false, false);
  resourcemanager->buffmanager->addPassiveOneTarget(hero, false, false);
  hero->get<StageUnitStatus>()->UpdateHP();
  ai->isPause = isAllPause;
  if (const Ref<HeroStateManager> gauge = hero->get<HeroStateManager>()) gauge->TurnOnHP();
}
