#include "server/community/conquest_rivals.h"

#include <algorithm>
#include <vector>

#include "modes/war_island/conquest/conquest_script.h"
#include "rules/conquest.h"
#include "rules/lineups.h"

namespace {

constexpr double firstChance = 96, chanceLostAStage = 5, chanceWonAConquest = 4.5;  // percent
// Shares of the king's hit points that one rival, and all rivals together, may take.
constexpr double mostHelp = 0.45, mostHelpInAll = 0.6;
// Smallest share worth a battle, and the share that stays for the players.
constexpr double leastHelp = 0.01, lastBlow = 1e-4;

}  // namespace

// Returns the stage for which a rival fights next: one with a signal where no player fights, or the throne if he may
// help there, or a random one without fighters, which is likely to be near the throne. Strongholds take long, so they
// need a signal. 0: none.
int ConquestRivals::choose(const std::map<int, Crowd>& crowds, bool mayHelpAtThrone) const {
  std::vector<int> open;
  for (const ConquestMap::Stage& stage : map_.stages()) {
    if (stage.stage_lock || map_.isConquered(stage.id)) continue;
    if (stage.id == conquest::throne) {
      if (mayHelpAtThrone) return stage.id;
      continue;
    }
    const auto crowd = crowds.find(stage.id);
    if (crowd != crowds.end() && crowd->second.players > 0) continue;
    if (stage.signal != ConquestGameData::None) return stage.id;
    if (crowd == crowds.end() && map_.rowOf(stage.id).stage_kind != ConquestScript::CONTROL) open.push_back(stage.id);
  }
  if (open.empty()) return 0;
  const int last = int(open.size()) - 1;
  return open[std::size_t(std::max(dice_.between(0, last), dice_.between(0, last)))];
}

double ConquestRivals::lengthOfBattle(int stage) const {
  switch (map_.rowOf(stage).stage_kind) {
    case ConquestScript::CONTROL: return dice_.between(220, 330);
    case ConquestScript::NAMED: return dice_.between(90, 210);
    default: return dice_.between(55, 120);
  }
}

double ConquestRivals::rest() const { return shortestRest + (longestRest - shortestRest) * dice_.fraction(); }

ConquestRivals::Battle ConquestRivals::fight(int stage, double left, double help) const {
  const ConquestScript& row = map_.rowOf(stage);
  const double chance = firstChance - chanceLostAStage * (stage - 1) + chanceWonAConquest * map_.conquered();
  const bool isStrong = dice_.chance(int(std::clamp(chance, 10.0, 90.0)));
  if (row.isBossStage()) {
    const double damage = isStrong ? left : dice_.between(15, 50) * left / 100;
    if (stage == conquest::throne) return {.damage = std::min({damage, help, std::max(left - lastBlow, 0.0)})};
    return {.isWon = isStrong, .damage = damage};
  }
  if (row.stage_kind == ConquestScript::CONTROL) {
    const int rounds = isStrong ? conquest::strongholdRounds : dice_.between(1, 3);
    return {.isWon = isStrong, .progress = row.goal() / conquest::strongholdRounds * rounds};
  }
  return {.isWon = isStrong, .progress = isStrong ? dice_.between(3, lineup::members) : 0};
}

double ConquestRivals::helpLeft(double ownDeeds, double deedsOfAll) {
  const double left = std::min(mostHelp - ownDeeds, mostHelpInAll - deedsOfAll);
  return left > leastHelp ? left : 0;
}
