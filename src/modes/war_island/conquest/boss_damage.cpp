#include "modes/war_island/conquest/boss_damage.h"

#include "battle/boss/parts_animation_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/flow/current_battle.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "core/base/id_list.h"
#include "modes/war_island/conquest/conquest_game_manager.h"

using namespace engine;

REGISTER(BossDamage)

namespace {

constexpr float pace = 1;  // seconds between two reports

ConquestGameManager& game() { return *ConquestGameManager::Instance(); }

}  // namespace

void BossDamage::onCreated() { every(pace, pace, &BossDamage::report); }

// Finds the boss as soon as it is placed, because a damaged part can be destroyed by the first hit.
void BossDamage::onFrame() {
  if (bodies.empty()) findBodies();
}

void BossDamage::findBodies() {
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
}

void BossDamage::countChange(Body& body) {
  body.before = std::exchange(body.hitPoints, body.status->GetCurrentHP());
  const int healed = std::max(0, body.hitPoints - body.before);
  body.damage = std::max(0, body.damage - healed);
}

// Reports the boss's fall at once. The parts that fall with it aren't reported.
void BossDamage::countHit(Body& body, int damage) {
  body.damage += std::min(damage, body.before);
  if (!bodies.front().status->isDie()) return;
  report();
  hasFallen = true;
}

bool BossDamage::Body::isTornOff() const {
  return part && status->isDie() && SuperMonsterController::wasPartAlive(part->partsIndex);
}

// Returns the damage as the server wants it: what the boss itself loses when a part falls isn't included.
std::vector<int> BossDamage::total() const {
  std::vector<int> all;
  for (const Body& body : bodies) all.push_back(body.damage);
  for (const Body& body : bodies)
    if (body.isTornOff()) all.front() -= body.part->damageToBoss();
  return all;
}

void BossDamage::report() {
  if (bodies.empty() || hasFallen) return;
  const std::string now = joinIds(total());
  if (std::exchange(reported, now) != now) game().ReportDamage(now);
}
