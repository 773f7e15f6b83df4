#include "modes/war_island/conquest/shared_boss.h"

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
#include "modes/war_island/conquest/friends_blows.h"

using namespace engine;

REGISTER(SharedBoss)

namespace {

constexpr double pace = 0.5;  // seconds between two updates

ConquestGameManager& game() { return *ConquestGameManager::Instance(); }

}  // namespace

void SharedBoss::onFrame() {
  if (!boss && !hasCome) meet();
  if (gameClock().realTime < next || isNow(Moment::CutScene)) return;
  next = gameClock().realTime + pace;
  if (!battle::hub()->gameTimeManager->IsBattleStart()) return;
  hasCome |= boss && boss->object().activeInTree();
  if (boss && !hasFallen) share();
  if (hasCome && !battle::isOver() && ConquestGameManager::isConquered(game().GetSelectStageData())) fall();
}

// Finds the boss as soon as it is placed, because a damaged part can be destroyed by the first hit.
void SharedBoss::meet() {
  const GameObject unit = battle::units()->findUnit(game().GetSummonId());
  if (!unit) return;
  boss = unit->get<StageUnitStatus>();
  hitPoints = boss->GetCurrentHP();
  boss->UpdateCurrentHPEvent.add(this, &SharedBoss::countHealing);
  boss->DamageHPEvent.add(this, &SharedBoss::countHit);
  for (const ConquestGameData::Member& one : game().Members) friendsWounds[one.nickname] = one.wounds - one.doubled;
}

void SharedBoss::share() {
  tell();
  if (battle::isOver() || !boss->object().activeInTree()) return;
  const ConquestGameManager::Stage stage = game().GetSelectStageData();
  if (ConquestGameManager::isConquered(stage)) return;
  const ConquestGameData::Member* const own = game().ownEntry();
  if (!own || own->stage != stage.id) return;
  // The party's state may not contain the player's last hits yet.
  const std::vector<int> known = splitPlaces(stage.named_hp);
  const int left = known.front() + own->wounds - wounds + doublyCountedDamage(known, splitPlaces(own->torn));
  // The boss gets a part's hit points back if two players have destroyed it at once. `doubled` is less than any part
  // has, so that smaller differences are ignored.
  const int now = boss->GetCurrentHP(), doubled = boss->GetBaseHP() / 50;
  if (left < now || left > now + doubled) applyFriendsDamage(left);
  weakenParts(known, splitPlaces(own->worn));
}

void SharedBoss::countHealing() {
  wounds = std::max(0, wounds - std::max(0, boss->GetCurrentHP() - hitPoints));
  hitPoints = boss->GetCurrentHP();
}

// Reports the boss's fall at once.
void SharedBoss::countHit(int damage) {
  wounds += damage;
  if (!boss->isDie()) return;
  tell();
  hasFallen = true;
}

void SharedBoss::tell() {
  if (!boss || hasFallen) return;  // the parts fall with the boss, and that isn't reported
  updatePartDamage();
  const Blows now{wounds, joinIds(worn), joinIds(torn())};
  if (std::exchange(told, now) != now) game().TellBlows(now);
}

Units SharedBoss::parts() const {
  const Ref<SuperMonsterController> body = boss->object().get<SuperMonsterController>();
  return body ? body->subParts : Units();
}

// Updates the player's damage to each part. It no longer changes once a friend has destroyed the part.
void SharedBoss::updatePartDamage() {
  for (const GameObject& part : parts()) {
    const Ref<PartsAnimationHandler> handler = part->get<PartsAnimationHandler>();
    const auto place = std::size_t(handler->partsIndex);
    worn.resize(std::max(worn.size(), place + 1));
    wornByFriends.resize(worn.size());
    const int then = SuperMonsterController::carriedHP(part).value_or(handler->damageToBoss());
    if (!handler->hasDamagedBoss) worn[place] = then - handler->status->GetCurrentHP() - wornByFriends[place];
  }
}

std::vector<int> SharedBoss::torn() const {
  std::vector<int> places;
  for (const GameObject& part : parts()) {
    const Ref<PartsAnimationHandler> handler = part->get<PartsAnimationHandler>();
    const bool wasWhole = SuperMonsterController::wasPartAlive(handler->partsIndex);
    if (handler->status->isDie() && !handler->hasDamagedBoss && wasWhole) places.push_back(handler->partsIndex + 1);
  }
  return places;
}

// Returns the hit points of parts that a friend and the player have both destroyed, if the party's state doesn't
// contain the player's report yet: destroying a part hurts the boss only once.
int SharedBoss::doublyCountedDamage(const std::vector<int>& known, const std::vector<int>& heard) const {
  int sum = 0;
  const std::vector<int> own = torn();
  for (const GameObject& part : parts()) {
    const Ref<PartsAnimationHandler> handler = part->get<PartsAnimationHandler>();
    const int place = handler->partsIndex + 1;
    const auto isAmong = [place](const std::vector<int>& places) {
      return std::ranges::find(places, place) != places.end();
    };
    const bool isOff = place < int(known.size()) && known[std::size_t(place)] == 0;
    if (isOff && isAmong(own) && !isAmong(heard)) sum += handler->damageToBoss();
  }
  return sum;
}

void SharedBoss::weakenParts(const std::vector<int>& known, const std::vector<int>& heard) {
  for (const GameObject& part : parts()) {
    const Ref<PartsAnimationHandler> handler = part->get<PartsAnimationHandler>();
    const auto place = std::size_t(handler->partsIndex);
    if (handler->isDiePart || place + 1 >= known.size()) continue;
    if (known[place + 1] == 0) {
      handler->destroyWithoutBossDamage();
      continue;
    }
    const int now = handler->status->GetCurrentHP(), own = place < heard.size() ? heard[place] : 0;
    const int left = std::max(known[place + 1] + own - worn[place], 1);
    if (left >= now) continue;
    wornByFriends[place] += now - left;
    handler->status->SetHP(left);
  }
}

// Applies friends' damage, but leaves 1 hit point: the boss falls only when the party's state says so.
void SharedBoss::applyFriendsDamage(int left) {
  nameFriends();
  hitPoints = std::max(left, 1);
  boss->SetHP(hitPoints);
}

void SharedBoss::nameFriends() {
  for (const ConquestGameData::Member& one : game().Members) {
    if (one.stage != game().SelectStageId || one.nickname == UserData::Instance()->Nickname) continue;
    const int now = one.wounds - one.doubled, before = std::exchange(friendsWounds[one.nickname], now);
    const int news = now < before ? now : now - before;  // less than before: the friend has started another battle
    if (news <= 0) continue;
    game().hasHelp = true;
    findFirst<FriendsBlows>(SceneObject::Search::All)->show(one.nickname, news);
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
