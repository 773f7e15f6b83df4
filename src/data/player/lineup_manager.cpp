#include "data/player/lineup_manager.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "core/base/logger.h"
#include "data/player/account_events.h"
#include "data/player/chain_attack_sets.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_requests.h"
#include "data/player/user_data.h"

using namespace engine;

REGISTER(LineupManager)

namespace {

using Ids = LineupManager::Ids;

// Returns `count` ids; missing and invalid ones are 0.
Ids split(const std::string& text, int count) {
  Ids ids = splitPlaces(text);
  ids.resize(std::size_t(count));
  return ids;
}

// Copies the ids into the slots. Slots without an id keep their values; surplus ids are ignored.
template <class Slots>
void fill(Slots& slots, const Ids& ids) {
  std::copy_n(ids.begin(), std::min(ids.size(), slots.size()), slots.begin());
}

template <class Slots>
bool contains(const Slots& slots, int id) {
  return std::ranges::count(slots, id) > 0;
}

}  // namespace

void LineupManager::Init(const Ids& formation, const std::vector<std::string>& chain_attack, const Ids& friendly,
                         const Ids& world, const Ids& league, const Ids& defence, const Ids& summon,
                         const Ids& conquest, const Ids& competition, const Ids& plug) {
  const Ids* const lineups[] = {&friendly, &world, &league, &defence, &summon, &conquest, &competition, &plug};
  teams = {};
  for (std::size_t kind = 0; kind < teams.size(); ++kind) {
    Team& team = teams[kind];
    if (kind < formation.size()) team.formation = formation[kind];
    if (kind < chain_attack.size() && !chain_attack[kind].empty()) team.chain_attack = chain_attack[kind];
    fill(team.lineup, *lineups[kind]);
    for (int& id : team.lineup) {
      if (id == 0 || HeroData::GET(id)) continue;
      Logger::Warning("line-up {0} names hero {1}, who doesn't exist", int(kind), id);
      id = 0;
    }
  }
  leagueRest = {};
  CheckAllChainAttack();
}

LineupManager::Heroes LineupManager::GetLineup(KIND kind, bool completed) const {
  Heroes heroes;
  for (const int id : inUse(kind).lineup) heroes.push_back(HeroData::GET(id));
  if (completed && std::ranges::count(heroes, nullptr) > 0) return {};
  return heroes;
}

SharedRef<HeroData> LineupManager::GetLineup(KIND kind, int index) const {
  return HeroData::GET(inUse(kind).lineup.at(std::size_t(index)));
}

int LineupManager::GetLineupIndex(KIND kind, int hero_id) const {
  const Slots& slots = inUse(kind).lineup;
  const auto slot = std::ranges::find(slots, hero_id);
  return slot == slots.end() ? -1 : int(slot - slots.begin());
}

bool LineupManager::IsLineup(int hero_id) const {
  return std::ranges::any_of(teams, [hero_id](const Team& team) { return contains(team.lineup, hero_id); });
}

void LineupManager::SetLineup(KIND kind, int slot_index, int old_hero_id, int new_hero_id,
                              std::function<void()> succeed) {
  const std::optional<Slots> lineup = changed(kind, slot_index, old_hero_id, new_hero_id);
  if (!lineup) return;
  const std::string chain = ChainAttackSets::GetNewChainAttackSet(kind, slot_index, old_hero_id, new_hero_id);
  HeroSetLineup::Request(
      kind, joinIds({lineup->begin(), lineup->end()}), chain,
      whileAlive([this, kind, succeed](const HeroSetLineup& reply) { Replied(kind, reply, succeed); }));
}

// Returns the changed slots. nullopt if the change is invalid: the screen shows an outdated line-up, or the hero for an
// empty slot is already in another slot.
std::optional<LineupManager::Slots> LineupManager::changed(KIND kind, int slot_index, int old_hero_id,
                                                           int new_hero_id) const {
  Slots slots = inUse(kind).lineup;
  int& slot = slots.at(std::size_t(slot_index));
  if (slot != old_hero_id) return {};
  if (const int other = GetLineupIndex(kind, new_hero_id); other >= 0) {
    if (old_hero_id == 0) return {};
    slots[std::size_t(other)] = old_hero_id;
  }
  slot = new_hero_id;
  return slots;
}

void LineupManager::Replied(KIND kind, const HeroSetLineup& reply, const std::function<void()>& succeed) {
  if (!reply.IsSucceed()) return;
  beginOwnLineup(kind);
  teams.at(kind).lineup = {reply.member1, reply.member2, reply.member3, reply.member4, reply.member5};
  SetChainAttack(kind, reply.chain_attack);
  AccountEvents::lineupChanged();
  if (succeed) succeed();
}

void LineupManager::SetLineupForTutorial(int heroId) {
  const auto hero = HeroData::GET(heroId);
  if (!hero) return;
  hero->Purchase();
  // Skips the other line-ups: they have no screen, or one for clan members only, so the player could never take the
  // hero out of them to let it explore.
  for (Team& team : std::span(teams).subspan(WORLD, CONQUEST - WORLD + 1))
    if (!contains(team.lineup, heroId)) lineup::addHero(heroId, team.lineup);
}

void LineupManager::SetFormation(KIND kind, int new_formation, std::function<void(bool)> result) {
  if (new_formation > UserData::Instance()->GetSyncIndex()) return result(false);
  HeroSetFormation::Request(kind, new_formation, whileAlive([this, kind, result](const HeroSetFormation& reply) {
                              Replied(kind, reply, result);
                            }));
}

void LineupManager::Replied(KIND kind, const HeroSetFormation& reply, const std::function<void(bool)>& result) {
  if (!reply.IsSucceed()) return;
  beginOwnLineup(kind);
  teams.at(kind).formation = reply.formation;
  if (result) result(true);
}

Ids LineupManager::GetChainAttackers(KIND kind) const { return split(GetChainAttack(kind), chainMax); }

void LineupManager::CheckAllChainAttack() {
  const auto canBegin = [](int id) {
    const auto hero = HeroData::GET(id);
    return hero && hero->Rank >= ChainAttack::leastRank && hero->UNIT_SCRIPT->chain_kind == Unit::CHAIN_KIND::FIRST;
  };
  const bool nobodyChosen =
      std::ranges::all_of(teams, [](const Team& team) { return team.chain_attack == noChainAttack; });
  if (nobodyChosen &&
      std::ranges::any_of(teams, [&](const Team& t) { return std::ranges::any_of(t.lineup, canBegin); }))
    ChainAttackSets::SetAllChainAttackers();
}

void LineupManager::SetChainAttackWithRankUp(int id) {
  if (IsLineup(id)) ChainAttackSets::SetAllChainAttackers();
}

void LineupManager::SetEnemyLineup(ENEMY enemy, const std::string& nickname, const std::vector<HeroInfo>& heroes,
                                   int formation, const std::string& chain_attack) {
  Enemy& stored = enemies.at(std::size_t(enemy));
  stored.nickname = nickname;
  stored.lineup.clear();
  for (const HeroInfo& hero : heroes) stored.lineup.push_back(std::make_shared<HeroData>(hero, false));
  enemy_formation = formation;
  enemy_chain_attack = split(chain_attack, chainMax);
}

Ids LineupManager::SetLeagueRest(const std::string& hero) {
  const Ids ids = split(hero, MEMBEM_MAX);
  fill(leagueRest, ids);
  return ids;
}

bool LineupManager::IsLeagueRest(int id) const { return contains(leagueRest, id); }
