/*
 * Turns a battle log into totals and answers questions about them. BattleReport::read cuts the log
 * into lines, and Reader::take applies each one to the report. Later lines name units only by
 * their name in the log, so a unit must be introduced before its hits, healings and falls can
 * count; heroes may also come from earlier rounds. The other methods work on the finished totals
 * and change nothing.
 */
#include "server/battle_report.h"

#include <algorithm>
#include <utility>

#include "battle/commands/battle_commands.h"
#include "battle/commands/helper_command.h"
#include "battle/commands/life_commands.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/hit_event.h"
#include "core/base/capped_sum.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/bytes.h"
#include "rules/battles.h"
#include "rules/lineups.h"
#include "server/game_tables.h"

namespace {

// Frame 1250 is second 12, as the division cuts off the rest.
constexpr int framesASecond = 100;
constexpr int redTeam = 1;

// Lives for one call of read. Enemies are tracked by name, but their damage, wounds and falls are
// added up by unit id, so enemies of the same unit share one total.
class Reader {
 public:
  Reader(BattleReport& report, const GameTables& tables) : report_(report), tables_(tables) {}

  void take(const CommandPacket& line) {
    // The maximum keeps the time from running backwards if a line has an earlier frame.
    report_.seconds = std::max(report_.seconds, line.frameCount / framesASecond);
    switch (line.command) {
      case Command::commandUnitID: return introduce(line.target, line.as<commands::Introduction>());
      case Command::commandDoDamageEvent: return hit(line.target, line.as<HitEvent>().damage);
      case Command::commandUpdateStat: return heal(line.target, line.as<commands::Stat>());
      case Command::commandCheckDie: return fall(line.target);
      case Command::commandRevival: return rise(line.target);
      case Command::commandOpenSupplyBox: ++report_.supplyBoxes; return;
      case Command::commandDefenceBuff: ++report_.roundsClosed; return;
      case Command::commandPlaySkill3:
      // Adds 1 only if the target is one of the player's heroes; skills of other units add 0.
      case Command::commandPlaySkill4: report_.skills += report_.heroes.contains(line.target); return;
      case Command::commandPlayHeroScene: report_.ending = line.as<commands::Ending>().outcome; return;
      default: return;
    }
  }

 private:
  void introduce(const std::string& name, const commands::Introduction& who) {
    const StageUnitScript* const row = tables_.units.find(who.unit);
    if (!row || Unit::isObject(row->kind)) return;
    // Introducing an enemy's name again makes it stand again, so it can fall once more. A hero's
    // entry is left as it is: one who fell in an earlier round stays fallen. Heroes from earlier
    // rounds also count towards the limit of `members`.
    if (who.team == redTeam)
      enemies_[name] = {who.unit};
    else if (row->kind == Unit::KIND::HERO && report_.heroes.size() < lineup::members)
      report_.heroes.try_emplace(name, true);
  }

  void hit(const std::string& name, int amount) {
    const auto enemy = enemies_.find(name);
    if (enemy == enemies_.end()) return;
    report_.damage[enemy->second.unit] += std::max(amount, 0);
    report_.wounds[enemy->second.unit] += std::max(amount, 0);
  }

  // The battle log has the full amount of a healing, even if the unit lacked less.
  void heal(const std::string& name, const commands::Stat& stat) {
    const auto enemy = enemies_.find(name);
    if (enemy == enemies_.end() || stat.which != StageUnitStatus::HEAL_POINT) return;
    std::int64_t& wounds = report_.wounds[enemy->second.unit];
    // Keeps wounds from going below zero: with 300 wounds, a healing of 500 takes off 300. A
    // negative amount changes nothing. `damage` isn't touched, so it still shows all that was
    // struck.
    wounds -= std::clamp<std::int64_t>(stat.amount, 0, wounds);
  }

  // The exchange reads the old state and clears it in one step, so repeated lines for a fallen
  // unit count once. Fall, revival and fall count as two.
  void fall(const std::string& name) {
    if (const auto hero = report_.heroes.find(name); hero != report_.heroes.end())
      report_.deaths += std::exchange(hero->second, false);
    const auto enemy = enemies_.find(name);
    if (enemy == enemies_.end() || !std::exchange(enemy->second.stands, false)) return;
    ++report_.kills;
    ++report_.fallen[enemy->second.unit];
  }

  // Earlier kills and deaths stay counted; a revived hero is merely among the survivors again.
  void rise(const std::string& name) {
    if (const auto hero = report_.heroes.find(name); hero != report_.heroes.end()) hero->second = true;
    if (const auto enemy = enemies_.find(name); enemy != enemies_.end()) enemy->second.stands = true;
  }

  struct Enemy {
    int unit = 0;
    bool stands = true;
  };
  BattleReport& report_;
  const GameTables& tables_;
  std::map<std::string, Enemy> enemies_;
};

}  // namespace

// One unreadable line discards the whole report, including what was already read. Text after the
// last colon is ignored, and an empty log gives a report with nothing but the given heroes.
std::optional<BattleReport> BattleReport::read(std::string_view log, const GameTables& tables, const Heroes& heroes) {
  BattleReport report;
  report.heroes = heroes;
  Reader reader(report, tables);
  // Reads one line at a time, as reading ends at the first invalid line.
  for (std::size_t end; (end = log.find(':')) != log.npos; log.remove_prefix(end + 1)) {
    const std::optional<CommandPacket> line = HelperCommand::buildCommandPacket(log.substr(0, end));
    if (!line) return std::nullopt;
    reader.take(*line);
  }
  return report;
}

std::optional<std::string> BattleReport::unpack(std::string_view packed, std::size_t longest) {
  const std::optional<std::string> bytes = engine::fromBase64(packed);
  return bytes ? engine::unpackBzip2(*bytes, longest) : std::nullopt;
}

int BattleReport::survivors() const {
  return int(std::ranges::count_if(heroes, [](const auto& hero) { return hero.second; }));
}

// More falls than needed do no harm, and units that aren't among the foes are ignored. With no
// foes the answer is true.
bool BattleReport::beats(const Foes& foes) const {
  return std::ranges::all_of(foes, [this](const auto& kind) {
    const auto found = fallen.find(kind.first);
    return found != fallen.end() && found->second >= kind.second;
  });
}

// The first entry is the boss, which falls only by `won`; the parts also fall by the log. With 500
// hit points, 200 wounds leave 300, and 700 wounds leave 1 if it hasn't fallen. Entries at 0 stay
// there, and those beyond the shorter list are returned unchanged.
std::vector<int> BattleReport::hitPointsLeft(const std::vector<int>& units, std::vector<int> hitPoints,
                                             bool won) const {
  for (std::size_t i = 0; i < std::min(units.size(), hitPoints.size()); ++i) {
    if (hitPoints[i] == 0) continue;
    const bool fell = won || (i > 0 && fallen.contains(units[i]));
    hitPoints[i] = fell ? 0 : int(std::max<std::int64_t>(hitPoints[i] - woundsOf(units[i]), 1));
  }
  return hitPoints;
}

std::int64_t BattleReport::damageTo(int unit) const {
  const auto found = damage.find(unit);
  return found == damage.end() ? 0 : found->second;
}

std::int64_t BattleReport::woundsOf(int unit) const {
  const auto found = wounds.find(unit);
  return found == wounds.end() ? 0 : found->second;
}

// Healing doesn't lower this sum, so it can exceed the enemies' hit points.
std::int64_t BattleReport::damageInAll() const {
  std::int64_t sum = 0;
  for (const auto& [unit, amount] : damage) sum += amount;
  return sum;
}

// Three survivors, 20 kills and 45678 damage give 30000 + 2000 + 4567 = 36567. With 60 seconds
// left that becomes 42567, and difficulty 2 doubles it to 85134 before capping. Time left pays
// only if a hero still stands, so a quick defeat earns nothing for it.
int BattleReport::score(int difficulty) const {
  std::int64_t points = 10'000LL * survivors() + 100LL * kills + damageInAll() / 10;
  if (survivors() > 0) points += 100 * std::max(battleTimeLimit - seconds, 0);
  return capped(points * difficulty);
}
