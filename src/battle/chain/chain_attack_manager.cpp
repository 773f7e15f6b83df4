#include "battle/chain/chain_attack_manager.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/cinema_play.h"
#include "battle/commands/command_manager.h"
#include "battle/commands/skill_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/effect_layer_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/setting_panel.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/resources.h"
#include "core/base/interruptions.h"
#include "core/base/setting_manager.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/scene/layers.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(ChainAttackManager)

namespace {

Unit::KIND kindOfUnit(const GameObject& unit) { return StageAIHandler::of(unit)->unit->kind; }

// Whether this client can start chain attacks: not in a replay, while it shows another player's battle, or after the
// battle's end.
bool isDecidedHere() {
  const CommandManager::Mode mode = CommandManager::Instance()->commandMode;
  return mode != CommandManager::REPLAY && mode != CommandManager::CLIENT && !battle::play()->isOver;
}

bool isStanding(const GameObject& hero) {
  const StageAIHandler* const ai = StageAIHandler::of(hero);
  return ai && hero->activeInTree() && !ai->status->isDie();
}

bool CheckEnableChainAttacker(const GameObject& hero) {
  return isStanding(hero) && StageAIHandler::of(hero)->buffHandler->IsChainAttackCondition();
}

ChainAttackManager::Attackers attackersOf(const LineupManager::Ids& ids, bool isBlue, LineupManager::ENEMY enemy) {
  Units units = battle::heroes()->GetChainAttackers(ids, isBlue, enemy);
  units.resize(LineupManager::chainMax);
  return {units[0], units[1], units[2]};
}

// Returns the fighter's unit if it is in the battle, nullptr otherwise: a battle log may name anything.
GameObject present(const commands::ChainAttack::Fighter& fighter) {
  const GameObject& unit = fighter.unit.unit;
  const StageAIHandler* const ai = StageAIHandler::of(unit);
  return ai && ai->aniHandler && ai->status ? unit : nullptr;
}

}  // namespace

void ChainAttackManager::InitChainAttack(LineupManager::KIND kind, LineupManager::ENEMY enemyKind) {
  if (checkSequence.running()) return;
  const LineupManager& lineups = *LineupManager::Instance();
  blueTargets.clear();
  redTargets.clear();

  blue.heroIds = lineups.GetChainAttackers(kind);
  blue.attackers = attackersOf(blue.heroIds, true, LineupManager::ENEMY::MAX);
  blue.isArmed = bool(blue.attackers[0]);
  if (blue.isArmed) {
    firstHeroNo = battle::heroes()->getHeroNo(blue.attackers[0]);
    battle::hub()->battleManager->SetChainButton(firstHeroNo, whileAlive([this] { ClickChainAttack(); }));
    isBlueAutoUse = SettingManager::Instance()->GetBattleSettings(SettingPanel::CHAIN_AUTO_USE);
  }
  if (enemyKind != LineupManager::ENEMY::MAX) {
    red.heroIds = lineups.GetEnemyChainAttack();
    red.attackers = attackersOf(red.heroIds, false, enemyKind);
    red.isArmed = bool(red.attackers[0]);
  }
  if (!blue.isArmed && !red.isArmed) return;
  buildCinema();
  checkSequence = start(CheckChainAttack());
}

void ChainAttackManager::buildCinema() {
  if (cinemaPlay) return;
  cinemaPlay = copy(Resources::Load<SceneObject>("ChainAttackCinemaPlay"), object())->get<CinemaPlay>();
  cinemaPlay->InitDefaultPosition();
}

// Frees the cut-scene's large pictures, because the battle screen is kept while the player is in the lobby.
void ChainAttackManager::onDisabled() {
  after(0, [this] {
    if (cinemaPlay && !activeAndEnabled()) destroy(cinemaPlay->object());
  });
}

void ChainAttackManager::AddChainAttackTarget(bool isBlue, const Ref<StageUnitStatus>& targetStatus) {
  if (Unit::isChainAttackTarget(targetStatus->getUnit()->kind))
    (isBlue ? blueTargets : redTargets).push_back(targetStatus);
}

void ChainAttackManager::RemoveChainAttackTarget(bool isBlue, const Ref<StageUnitStatus>& targetStatus) {
  Targets& targets = isBlue ? blueTargets : redTargets;
  if (const auto first = std::ranges::find(targets, targetStatus); first != targets.end()) targets.erase(first);
}

// ---- Readiness

Sequence ChainAttackManager::CheckChainAttack() {
  while (true) {
    co_await nextFrame();
    if (blue.isArmed) CheckEnableBlueChainAttack();
    CheckEnableRedChainAttack();
  }
}

void ChainAttackManager::CheckEnableBlueChainAttack() {
  if (isBlueAutoUse) CheckAutoChainAttack(true);
  SetChainAttackButton();
}

void ChainAttackManager::CheckAutoChainAttack(bool isBlue) {
  if (const GameObject target = readyTarget(isBlue)) SendChainAttackCommand(side(isBlue).attackers, target, false);
}

void ChainAttackManager::SetChainAttackButton() {
  battle::hub()->battleManager->TurnChainButton(!isBlueAutoUse && readyTarget(true) ? firstHeroNo : -1);
}

void ChainAttackManager::ClickChainAttack() { CheckAutoChainAttack(true); }

GameObject ChainAttackManager::readyTarget(bool isBlue) const {
  if (isPlayingChainAttack || !side(isBlue).isArmed || (isBlue ? blueTargets : redTargets).empty()) return nullptr;
  if (!mayInterrupt(Interruption::ChainAttack)) return nullptr;
  return isDecidedHere() && areAttackersReady(isBlue) ? GetTarget(isBlue) : nullptr;
}

GameObject ChainAttackManager::GetTarget(bool isBlue) const {
  Units candidates;
  for (const Ref<StageUnitStatus>& status : isBlue ? blueTargets : redTargets)
    if (status && status->IsChainAttackTargetOK()) candidates.push_back(status->object());
  if (candidates.empty()) return nullptr;
  return battle::targets()->GetChainTarget(side(isBlue).attackers[0], candidates);
}

// If the opponent has chosen no attackers, only the first of the default ones must be ready.
bool ChainAttackManager::areAttackersReady(bool isBlue) const {
  const auto& [heroIds, attackers, isArmed] = side(isBlue);
  for (std::size_t place = 0; place < attackers.size(); ++place) {
    const bool isAwaited = place == 0 || (place < heroIds.size() && heroIds[place] > 0);
    if (isAwaited && !CheckEnableChainAttacker(attackers[place])) return false;
  }
  return true;
}

void ChainAttackManager::PlayEventChainAttack() {
  const GameObject hero = battle::units()->GetLinkUnit();
  if (isPlayingChainAttack || !isDecidedHere() || !CheckEnableChainAttacker(hero)) return;
  Units candidates;
  battle::units()->GetRedTeamTarget(hero, false, false, candidates);
  std::erase_if(candidates, [](const GameObject& unit) { return !Unit::isChainAttackTarget(kindOfUnit(unit)); });
  if (candidates.empty()) return;
  if (const GameObject target = battle::targets()->GetChainTarget(hero, candidates))
    SendChainAttackCommand({hero}, target, true);
}

void ChainAttackManager::PlayChainAttackForTest() {
  if (isPlayingChainAttack || !areAttackersReady(true)) return;
  Units enemies;
  battle::units()->GetRedTeam(false, enemies);
  const auto target = std::ranges::find_if(enemies, [](const GameObject& unit) {
    return !StageAIHandler::of(unit)->status->isDie() && Unit::isMovableKind(kindOfUnit(unit));
  });
  if (target != enemies.end()) SendChainAttackCommand(blue.attackers, *target, false);
}

// ---- The command

// Leaves out attackers that are dead or off the field. The command carries the sender's choice between cut-scene and
// short form, so that a replay shows the same.
void ChainAttackManager::SendChainAttackCommand(const Attackers& attackers, const GameObject& target, bool isForced) {
  const auto fighter = [](const GameObject& unit) {
    if (!isStanding(unit)) return commands::ChainAttack::Fighter{};
    return commands::ChainAttack::Fighter{.unit = unit, .place = unit->position()};
  };
  Command::send(battle::hub()->object(),
                commands::ChainAttack{.first = fighter(attackers[0]),
                                      .second = fighter(attackers[1]),
                                      .finish = fighter(attackers[2]),
                                      .target = fighter(target),
                                      .roll = randomInt(0, 2),
                                      .form = SettingManager::Instance()->settingData.chainSkill,
                                      .isForced = isForced});
}

void ChainAttackManager::commandPlayChainAttack(const commands::ChainAttack& attack) {
  const Attackers attackers{present(attack.first), present(attack.second), present(attack.finish)};
  const GameObject target = present(attack.target);
  if (!attackers[0] || !target) return;
  buildCinema();

  if (!attack.isForced) {
    battle::hub()->battleManager->TurnChainButton(-1);
    (StageAIHandler::of(attackers[0])->IsBlueTeam() ? blue : red).isArmed = false;
  }
  const bool isFull = attack.isForced || attack.form == 1;
  battle::hub()->battleManager->SetChainAttackResultUILayer(
      isFull ? EffectLayerManager::indexOf(EffectLayerManager::chain_attack_effect) : layerNamed("UI"));
  isPlayingChainAttack = true;
  start(isFull ? PlayChainAttack(attackers, target) : PlayChainAttackSkip(attackers, target));
}
