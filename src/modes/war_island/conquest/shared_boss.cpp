#include "modes/war_island/conquest/shared_boss.h"

#include <numeric>

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/parts_animation_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "core/base/id_list.h"
#include "core/base/interruptions.h"
#include "data/player/user_data.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/friends_damage.h"

using namespace engine;

REGISTER(SharedBoss)

namespace {

constexpr double pace = 0.5;  // seconds between two updates

ConquestGameManager& game() { return *ConquestGameManager::Instance(); }

int damageOf(const ConquestGameData::Member& one) {
  const std::vector<int> damage = splitPlaces(one.damage);
  return std::accumulate(damage.begin(), damage.end(), 0);
}

}  // namespace

void SharedBoss::onFrame() {
  if (bodies.empty() && !hasCome) meet();
  if (gameClock().realTime < next || isNow(Moment::CutScene)) return;
  next = gameClock().realTime + pace;
  if (!battle::hub()->gameTimeManager->IsBattleStart()) return;
  const Ref<StageUnitStatus> boss = bodies.empty() ? nullptr : bodies.front().status;
  hasCome |= boss && boss->object().activeInTree();
  if (boss && !hasFallen) share();
  if (hasCome && !battle::isOver() && ConquestGameManager::isConquered(game().GetSelectStageData())) fall();
}

// Finds the boss as soon as it is placed, because a damaged part can be destroyed by the first hit.
void SharedBoss::meet() {
  const GameObject unit = battle::units()->findUnit(game().GetSummonId());
  if (!unit) return;
  bodies.push_back({unit->get<StageUnitStatus>()});
  if (const Ref<SuperMonsterController> controller = unit->get<SuperMonsterController>())
    for (const GameObject& part : controller->subParts)
      if (const auto handler = part->get<PartsAnimationHandler>())
        bodies.push_back({part->get<StageUnitStatus>(), handler});
  for (Body& body : bodies) {
    body.hitPoints = body.status->GetCurrentHP();
    body.status->UpdateCurrentHPEvent.add(this, [this, &body] { countChange(body); });
    body.status->DamageHPEvent.add(this, [this, &body](int damage) { countHit(body, damage); });
  }
  for (const ConquestGameData::Member& one : game().Members) friendsDamage[one.nickname] = damageOf(one);
}

void SharedBoss::countChange(Body& body) {
  body.before = std::exchange(body.hitPoints, body.status->GetCurrentHP());
  const int healed = std::max(0, body.hitPoints - body.before);
  body.damage = std::max(0, body.damage - healed);
}

// Reports the boss's fall at once. The parts that fall with it aren't reported.
void SharedBoss::countHit(Body& body, int damage) {
  body.damage += std::min(damage, body.before);
  if (!bodies.front().status->isDie()) return;
  reportDamage();
  hasFallen = true;
}

bool SharedBoss::Body::isTornOff() const {
  return part && status->isDie() && !part->hasDamagedBoss && SuperMonsterController::wasPartAlive(part->partsIndex);
}

// Returns the damage as the server wants it: what the boss itself loses when a part falls isn't included.
std::vector<int> SharedBoss::damage() const {
  std::vector<int> all;
  for (const Body& body : bodies) all.push_back(body.damage);
  for (const Body& body : bodies)
    if (body.isTornOff()) all.front() -= body.part->damageToBoss();
  return all;
}

void SharedBoss::reportDamage() {
  if (bodies.empty() || hasFallen) return;
  const std::string now = joinIds(damage());
  if (std::exchange(reported, now) != now) game().ReportDamage(now);
}

// The party's state may not contain the player's last hits yet.
void SharedBoss::share() {
  reportDamage();
  if (battle::isOver() || !bodies.front().status->object().activeInTree()) return;
  const ConquestGameManager::Stage stage = game().GetSelectStageData();
  const ConquestGameData::Member* const own = game().ownEntry();
  if (ConquestGameManager::isConquered(stage) || !own || own->stage != stage.id) return;
  std::vector<int> left = splitPlaces(stage.named_hp), known = splitPlaces(own->damage);
  known.resize(bodies.size());
  left.resize(bodies.size());
  const std::vector<int> now = damage();
  for (std::size_t i = 1; i < bodies.size(); ++i) {
    Body& body = bodies[i];
    if (left[i] == 0 && !body.part->isDiePart) body.part->destroyWithoutBossDamage();
    if (left[i] > 0 && body.isTornOff()) left[0] -= body.part->damageToBoss();
    if (!body.part->isDiePart) update(body, left[i] + known[i] - now[i]);
  }
  const int before = bodies.front().hitPoints;
  update(bodies.front(), left[0] + known[0] - now[0]);
  nameFriends(bodies.front().hitPoints < before);
}

// Applies what has happened in the friends' battles, but leaves 1 hit point: what falls, falls only when the party's
// state says so.
void SharedBoss::update(Body& body, int left) {
  const int healed = left - body.hitPoints, rounding = body.status->GetBaseHP() / 50;
  if (healed >= 0 && healed <= rounding) return;
  body.hitPoints = std::max(left, 1);
  body.status->SetHP(body.hitPoints);
}

// Shows the friends' damage since the last time, once the boss has felt it.
void SharedBoss::nameFriends(bool isFelt) {
  for (const ConquestGameData::Member& one : game().Members) {
    if (one.nickname == UserData::Instance()->Nickname) continue;
    const int now = one.stage == game().SelectStageId ? damageOf(one) : 0;
    int& shown = friendsDamage[one.nickname];
    shown = std::min(shown, now);  // less than before if the boss has healed, or the friend has begun another battle
    if (!isFelt || now == shown) continue;
    game().hasHelp = true;
    findFirst<FriendsDamage>(SceneObject::Search::All)->show(one.nickname, now - std::exchange(shown, now));
  }
}

void SharedBoss::fall() {
  hasFallen = true;
  Units enemies;
  battle::units()->GetRedTeam(true, enemies);
  for (const GameObject& one : enemies) {
    const StageAIHandler* const ai = StageAIHandler::of(one);
    // Neither a barrel nor a part; parts fall with their boss.
    const bool isFoe = ai && Unit::isMobKind(ai->unit->kind);
    // A unit that is still entering falls in a later update.
    if (!isFoe || !ai->isStart() || ai->status->isDie()) continue;
    ai->status->SetHP(0);
    ai->aniHandler->checkDie(nullptr);
  }
}
