/*
 * Tests a reported battle against whom the player had to beat, how hard the heroes strike and how
 * much time has passed. The functions that return Foes collect unit counts and hit points from
 * maps, defence waves, line-ups or raids, and conquestBattle packs them into a RunningBattle. Once
 * a report is there, isPossible holds it against that battle, while canBeStruck tests nothing but
 * claimed wounds. Both rest on attackOf and paceOf, so changing a pace constant moves both limits.
 */
#include "server/battle_check.h"

#include <numeric>

#include "battle/loading/map_json_manager.h"
#include "core/base/id_list.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/log.h"
#include "engine/data/assets.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "rules/conquest.h"
#include "rules/defence.h"
#include "server/battle_report.h"
#include "server/game_server.h"
#include "server/running_battle.h"

namespace {

// What our battles stay far away from, with the strongest heroes and the luckiest blows; bench/replays.cpp plays them.
constexpr int shortestVictory = 5;          // seconds since its start: even a boss with one point left takes eight
constexpr float mostDamageASecond = 12;     // for each point of the heroes' plain attack
constexpr float raidFactor = 3;             // on that: blows find weak spots there, and meet several parts
constexpr float leastShareToStrike = 0.4f;  // of the foes' hit points: some are tired, some fall by themselves
constexpr int mostSummonedASecond = 1;

// A unit counted here has to be among the fallen before isPossible accepts a victory, so what can
// stay standing at the end must be left out, or real victories would be refused.
bool mustFall(const StageUnitScript& unit, const PlacementUnitData& placement) {
  return !Unit::isObject(unit.kind) && unit.kind != Unit::KIND::NPC && !placement.LO &&
         EntranceKind(placement.DK) != EntranceKind::MOB_ITEM;
}

// Without what they wear and are given on the way. None when one isn't of the team, or fights twice.
std::optional<float> attackOf(const std::vector<int>& party, std::vector<HeroInfo> team, const GameTables& tables) {
  float sum = 0;
  for (const int id : party) {
    const auto hero = std::ranges::find(team, id, &HeroInfo::id);
    const StageUnitScript* const unit = tables.units.find(id);
    if (hero == team.end() || !unit) return std::nullopt;
    sum += unit->hero_atk + float(hero->r) * unit->hero_atk_value;
    // Taking the hero out of this copy of the team makes a second mention of the same id fail the
    // search above.
    team.erase(hero);
  }
  return sum;
}

// An attack of 100 allows 1200 damage a second in a plain battle and 3600 in a raid.
float paceOf(bool isRaid) { return mostDamageASecond * (isRaid ? raidFactor : 1); }

}  // namespace

// Hit points grow linearly with the rank: a base of 100 and 10 for each rank give 130 at rank 3.
// Fractions are cut off for each unit, not for the sum.
void Foes::add(const StageUnitScript& unit, int rank) {
  ++units[unit.id];
  hitPoints += std::int64_t(unit.hero_hp + float(rank) * unit.hero_hp_value);
}

int Foes::count() const {
  return std::accumulate(units.begin(), units.end(), 0, [](int sum, const auto& kind) { return sum + kind.second; });
}

Foes foesOn(const GameServer& game, const std::string& map, std::optional<int> rank) {
  Foes foes;
  const std::optional<std::string> file = game.battleFiles->read("map/" + map + ".json");
  // Empty foes set no limit on kills and ask for no falls in isPossible; the limits of attack and
  // time still hold.
  if (!file) return engine::logWarning("the server finds no map " + map), foes;
  for (const PlacementUnitData& placement : MapJsonManager::GetSaveJsonToObject(*file).P)
    if (const StageUnitScript* const unit = game.tables.units.find(placement.ID); unit && mustFall(*unit, placement))
      foes.add(*unit, rank.value_or(unit->hero_level));
  return foes;
}

Foes foesInRound(const GameTables& tables, int round) {
  Foes foes;
  for (const DefenceWaveScript& wave : tables.waves) {
    // The table holds the waves of all rounds, and kinds after WAVE3 don't count as foes of the
    // round.
    if (wave.round != round || wave.wave_kind > DefenceWaveScript::WAVE3) continue;
    for (const int id : wave.unit)
      if (const StageUnitScript* const unit = tables.units.find(id)) foes.add(*unit, defence::rankOfRound(round));
  }
  return foes;
}

Foes foesOfStronghold(const GameTables& tables, int rounds) {
  Foes foes;
  for (int round = 1; round <= rounds; ++round) {
    // Round 1 of a stronghold is the defence's round skippedRounds + 1, and its rank follows from
    // that later number.
    const Foes wave = foesInRound(tables, conquest::skippedRounds + round);
    for (const auto& [unit, count] : wave.units) foes.units[unit] += count;
    foes.hitPoints += wave.hitPoints;
  }
  return foes;
}

Foes foesIn(const GameTables& tables, const std::vector<HeroInfo>& team) {
  Foes foes;
  for (const HeroInfo& hero : team)
    if (const StageUnitScript* const unit = tables.units.find(hero.id)) foes.add(*unit, hero.r);
  return foes;
}

// Only the boss is in `units`, so a victory doesn't depend on its parts. They go to `parts` with
// their full hit points at this rank, which isPossible takes off the damage once they have fallen.
Foes foesInRaid(const GameTables& tables, int boss, int rank, int hitPoints) {
  Foes foes{.units = {{boss, 1}}, .hitPoints = hitPoints};
  for (const int unit : tables.summons.named(boss).units())
    if (unit != boss) foes.parts[unit] = int(tables.units.named(unit).GetSuperMonsterHPByRank(rank));
  return foes;
}

RunningBattle conquestBattle(const GameServer& game, const ConquestGameData::Stage& stage, int grade) {
  constexpr std::int64_t wholeBoss = 100;
  const ConquestScript& row = game.tables.conquest.named(stage.id);
  if (row.stage_kind == ConquestScript::NAMED)
    return {.kind = lineup::SUMMON,
            .foes = foesInRaid(game.tables, stage.named_id, row.enemyRank(grade), splitPlaces(stage.named_hp).front())};

  Foes foes;
  if (row.stage_kind == ConquestScript::CONTROL) {
    foes = foesOfStronghold(game.tables, conquest::strongholdRounds);
  } else {
    foes = foesOn(game, row.map_name + "-challenge_1", row.enemyRank(grade));
    // The share is in percent: 5000 hit points at a share of 40 leave 2000. Multiplying first
    // keeps the integer division from losing more than a fraction of one point. The unit counts
    // stay whole, as the boss still has to fall.
    if (row.isBossStage()) foes.hitPoints = foes.hitPoints * stage.bossShare() / wholeBoss;
  }
  return {.kind = lineup::CONQUEST, .foes = foes};
}

bool isPossible(const BattleReport& report, const RunningBattle& battle, bool isWon, double seconds,
                const std::vector<HeroInfo>& team, const GameTables& tables) {
  const std::optional<float> attack = attackOf(report.party, team, tables);
  if (!attack || report.party.empty() || report.seconds > seconds) return false;

  const Foes& foes = battle.foes;
  // Only the time since `secondsBefore` counts: a report at 90 seconds with 60 before gives 31.
  // The extra second makes up for the report's seconds being rounded down.
  const int fought = std::max(report.seconds - battle.secondsBefore, 0) + 1;  // nothing may have happened since
  // Foes may join during the battle, so 10 known foes and 31 seconds allow 41 falls plus
  // PARTS_MAX.
  const int mostFalls = foes.count() + SummonScript::PARTS_MAX + mostSummonedASecond * fought;
  if (!foes.units.empty() && report.kills > mostFalls) return false;

  std::int64_t struck = report.damageInAll();
  // Takes the full worth of each fallen part off once: 5000 damage with a fallen part of 1500
  // leaves 3500 to be explained by the heroes' attack.
  for (const auto& [part, worth] : foes.parts) struck -= report.fallen.contains(part) ? worth : 0;
  if (float(struck) > *attack * paceOf(battle.kind == lineup::SUMMON) * float(fought)) return false;
  if (!isWon) return true;
  // A victory is timed by the seconds passed in, not by those in the report. The damage compared
  // here still includes the parts: foes with 10000 hit points need about 4000.
  return seconds - battle.secondsBefore >= shortestVictory && report.beats(foes) &&
         float(report.damageInAll()) >= leastShareToStrike * float(foes.hitPoints);
}

// Takes the whole line-up as the party. If a hero has no row in the unit table, the attack counts
// as 0 and no wounds above 0 pass. With an attack of 100 outside a raid, 9 seconds allow 100 * 12
// * 10 = 12000.
bool canBeStruck(std::int64_t wounds, int stage, double seconds, const std::vector<HeroInfo>& team,
                 const GameTables& tables) {
  std::vector<int> party;
  for (const HeroInfo& hero : team) party.push_back(hero.id);
  const bool isRaid = tables.conquest.named(stage).stage_kind == ConquestScript::NAMED;
  return float(wounds) <= attackOf(party, team, tables).value_or(0) * paceOf(isRaid) * float(seconds + 1);
}
