#include "server/community/boss_blows.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "server/battle_report.h"

using Battle = BossFight::Battle;
using Blows = BossFight::Blows;
using HitPoints = BossFight::HitPoints;

namespace {

int worthOf(const BossFight& fight, int part) { return fight.whole()[std::size_t(part)]; }

// Returns what the boss itself has lost by the parts that the player has torn off.
std::int64_t worthOfTorn(const BossFight& fight, const Blows& blows) {
  std::int64_t sum = 0;
  for (const int part : blows.torn) sum += worthOf(fight, part);
  return sum;
}

// Separates the damage to the boss itself from that by falling parts. A part was torn off by the player if he has dealt
// the last damage to it, or if his damage to the boss is high enough to include it.
Blows separate(const BossFight& fight, const std::string& fighter, std::int64_t wounds, HitPoints worn,
               const std::vector<int>& torn) {
  const Battle& battle = *fight.battleOf(fighter);
  const HitPoints left = fight.leftTo(fighter);
  HitPoints most = battle.found;  // or more, if the boss has healed since
  for (std::size_t place = 0; place < most.size(); ++place) most[place] = std::max(most[place], left[place]);
  Blows blows{.struck = std::move(worn), .torn = battle.blows.torn};
  blows.struck.resize(most.size());
  wounds = std::min<std::int64_t>(wounds, most.front()) - worthOfTorn(fight, blows);
  for (std::size_t place = 1; place < most.size(); ++place) {
    const int part = int(place), worth = worthOf(fight, part);
    int& struck = blows.struck[place];
    struck = std::clamp(struck, 0, most[place]);
    const bool isNew = most[place] > 0 && std::ranges::find(torn, part) != torn.end() && !blows.torn.contains(part);
    if (isNew && (struck >= left[place] || wounds >= worth)) {
      blows.torn.insert(part);
      wounds -= worth;
    }
    if (blows.torn.contains(part)) struck = std::max(struck, left[place]);
  }
  blows.struck.front() = int(std::max<std::int64_t>(wounds, 0));
  return blows;
}

}  // namespace

Blows boss_blows::heard(const BossFight& fight, const std::string& fighter, const ConquestGameData::Blows& told) {
  HitPoints worn = splitPlaces(told.worn);
  worn.insert(worn.begin(), 0);
  return separate(fight, fighter, told.wounds, std::move(worn), splitPlaces(told.torn));
}

// The battle log has the full amount of each healing, but the boss may have needed less. So the damage is taken from
// what the client has reported during the battle, within the limits that the log sets. Parts can also have fallen with
// the whole boss, or by another player's damage: these aren't the player's.
Blows boss_blows::reported(const BossFight& fight, const std::string& fighter, const BattleReport& report,
                           const std::vector<int>& units, bool isVictory) {
  const Battle& battle = *fight.battleOf(fighter);
  const HitPoints left = fight.left();
  const bool stillStands = !isVictory && !report.fallen.contains(units.front());
  const auto struck = [&](std::size_t place, std::int64_t told) {
    const int unit = units[place];
    const std::int64_t most = fight.whole()[place];
    return int(std::min(most, std::clamp(told, report.woundsOf(unit), report.damageTo(unit))));
  };
  HitPoints worn(1);
  std::vector<int> torn;
  for (std::size_t part = 1; part < std::min(units.size(), left.size()); ++part) {
    worn.push_back(struck(part, battle.blows.struck[part]));
    const bool isWornDown = report.damageTo(units[part]) >= battle.found[part];
    if (report.fallen.contains(units[part]) && (isWornDown || (left[part] > 0 && stillStands)))
      torn.push_back(int(part));
  }
  const std::int64_t told = battle.blows.struck.front() + worthOfTorn(fight, battle.blows);
  return separate(fight, fighter, struck(0, told), std::move(worn), torn);
}

void boss_blows::describe(const BossFight& fight, ConquestGameData::Member& fighter) {
  const Battle* const battle = fight.battleOf(fighter.nickname);
  if (!battle) return;
  const Blows& blows = battle->blows;
  fighter.wounds = int(blows.struck.front() + worthOfTorn(fight, blows));
  fighter.doubled = fighter.wounds - fight.takenBy(fighter.nickname);
  HitPoints worn(blows.struck.begin() + 1, blows.struck.end());
  while (!worn.empty() && worn.back() == 0) worn.pop_back();
  fighter.worn = joinIds(worn);
  fighter.torn = joinIds({blows.torn.begin(), blows.torn.end()});
}
