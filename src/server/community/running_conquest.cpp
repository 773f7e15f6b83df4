#include "server/community/running_conquest.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <set>

#include "core/base/id_list.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/conquest/untouched_stage.h"
#include "rules/battles.h"
#include "rules/conquest.h"
#include "rules/lineups.h"
#include "server/battle_check.h"
#include "server/battle_report.h"
#include "server/game_tables.h"

using Stage = ConquestGameData::Stage;
using Outcome = RunningConquest::Outcome;

namespace {

constexpr int wholeBoss = 100;     // percent
constexpr int pointsOfARound = 2;  // five rounds make the ten of a stronghold
constexpr int reach = 4;           // stages that a conquered one opens
constexpr std::size_t recordsKept = 50;
constexpr double patience = 60;     // seconds that a party waits for the battle of one who is away
constexpr double farewell = 10;     // and, once the king has fallen, for those who still fight
constexpr double lateVictory = 30;  // who has left a boss for no longer than that has won, too

// Contribution.
constexpr int worthOfAStage = 10, worthOfAHiddenStage = 15, worthOfABoss = 20, worthOfARaid = 30,
              worthOfAStronghold = 30, worthOfTheKing = 40;
constexpr int worthOfAMission = 3;

// Rivals.
constexpr double shortestRest = 10, longestRest = 25;                               // seconds
constexpr double firstChance = 96, chanceLostAStage = 5, chanceWonAConquest = 4.5;  // percent
constexpr double mostHelp = 0.3, mostHelpInAll = 0.6;                               // against the king: parts of him

// Of an action point; a hair more, so that many small steps don't miss the whole one.
double growth(double seconds) { return (seconds + 1e-9) / conquest::actionPointTime; }

int hitPointsOf(const Stage& stage) { return splitPlaces(stage.named_hp).front(); }  // of its boss

bool hasMission(const ConquestScript& row) { return row.goal() == lineup::members; }

// What the shares leave over goes to the largest remainders.
std::vector<int> inWholeStars(int worth, const std::vector<double>& shares) {
  std::vector<int> stars;
  std::vector<std::pair<double, std::size_t>> remainders;
  double all = 0;
  for (const double share : shares) {
    const double exact = worth * share + 1e-6;
    all += exact;
    remainders.emplace_back(exact - std::floor(exact), stars.size());
    stars.push_back(int(exact));
  }
  std::ranges::stable_sort(remainders, std::greater(), [](const auto& one) { return one.first; });
  const auto over = std::size_t(std::lround(all) - std::accumulate(stars.begin(), stars.end(), 0L));
  for (std::size_t i = 0; i < std::min(over, remainders.size()); ++i) ++stars[remainders[i].second];
  return stars;
}

// As its texts say: CONQUEST_MISSION_CONDITION and its number. About every second victory does.
bool hasDoneMission(int mission, const BattleReport& report) {
  constexpr int manySkills = 10;
  switch (mission) {
    case 1: return report.seconds <= 40;
    case 2: return report.seconds <= 60;
    case 3: return report.deaths == 0;
    case 4: return report.deaths <= 1;
    case 5: return report.skills >= manySkills;
    default: return report.survivors() == lineup::members;
  }
}

}  // namespace

RunningConquest::RunningConquest(const GameTables& tables, Dice& dice, int grade)
    : tables_(tables), dice_(dice), grade_(grade), fury_(conquest::firstFury) {
  for (const ConquestScript& row : tables.conquest) {
    stages_.push_back(untouched(row));
    unhurt_[row.id] = splitPlaces(stages_.back().named_hp);
  }
  signalGivers_.resize(stages_.size());
  deeds_.resize(stages_.size());
  unlock();
}

// The party.

void RunningConquest::enter(const std::string& nickname, bool isRival) {
  Member member;
  member.nickname = nickname;
  member.isRival = isRival;
  member.points = conquest::firstActionPoints;
  member.until = played_ + shortestRest;
  members_.push_back(member);
}

// Nobody could take back the signal of one who has gone.
void RunningConquest::leave(const std::string& nickname) {
  for (std::size_t i = 0; i < stages_.size(); ++i)
    if (signalGivers_[i] == nickname) stages_[i].signal = ConquestGameData::None;
  ++changes_;
  std::erase_if(members_, [&](const Member& one) { return one.nickname == nickname; });
  payDeeds();
}

void RunningConquest::setAway(const std::string& nickname, bool isAway) {
  member(nickname).away = isAway ? std::optional(played_) : std::nullopt;
  ++changes_;
  payDeeds();
}

const RunningConquest::Member* RunningConquest::find(const std::string& nickname) const {
  const auto found = std::ranges::find(members_, nickname, &Member::nickname);
  return found == members_.end() ? nullptr : &*found;
}

RunningConquest::Member& RunningConquest::member(const std::string& nickname) {
  require(find(nickname), Error::NoParty);
  return const_cast<Member&>(*find(nickname));
}

// The stages.

const ConquestScript& RunningConquest::rowOf(const Stage& stage) const { return *tables_.conquest.find(stage.id); }

Stage RunningConquest::untouched(const ConquestScript& row) const {
  return conquest::untouchedStage(row, grade_,
                                  {.boss = [this](int id) { return tables_.summons.find(id); },
                                   .unit = [this](int id) { return tables_.units.find(id); }});
}

const Stage& RunningConquest::stage(int id) const {
  const auto found = std::ranges::find(stages_, id, &Stage::id);
  require(found != stages_.end() && rowOf(*found).stage_kind != ConquestScript::None, Error::BadRequest);
  return *found;
}

Stage& RunningConquest::named(int id) { return const_cast<Stage&>(stage(id)); }

bool RunningConquest::isVictory(const BattleReport& report, int id) const {
  const ConquestScript::StageKind kind = rowOf(stage(id)).stage_kind;
  const bool isArena = kind == ConquestScript::CONTROL || kind == ConquestScript::NAMED;
  return report.ending && (!isArena || *report.ending == 1);
}

bool RunningConquest::isConquered(const Stage& stage) const { return stage.progress >= rowOf(stage).goal(); }

int RunningConquest::conquered() const {
  return int(std::ranges::count_if(stages_, [this](const Stage& stage) { return isConquered(stage); }));
}

double RunningConquest::partFor(int id, const std::string& nickname) const {
  return std::max(doneBy(stage(id), deedBy(nickname, stage(id))), 0.0) / std::max(doneFor(id), 1.0);
}

int RunningConquest::starsFor(int id, const std::string& nickname) const { return deedBy(nickname, stage(id)).paid; }

double RunningConquest::doneFor(int id) const {
  double sum = 0;
  for (const auto& [who, deed] : deedsAt(stage(id))) sum += doneBy(stage(id), deed);
  return sum;
}

double RunningConquest::leftOf(const Stage& stage) const {
  const ConquestScript& row = rowOf(stage);
  if (row.isBossStage()) return partOf(stage, hitPointsOf(stage));
  return 1 - double(stage.progress) / row.goal();
}

// The road leads on from every conquered stage. The boss wants both of those before it, and guards the throne.
bool RunningConquest::isOpen(const Stage& stage) const {
  const int place = int(&stage - stages_.data());
  const auto countBefore = [&](int span) {
    int count = 0;
    for (int i = std::max(0, place - span); i < place; ++i) count += isConquered(stages_[std::size_t(i)]);
    return count;
  };
  const bool isThrone = &stage == &stages_.back();
  if (isThrone) return countBefore(1) == 1;
  if (rowOf(stage).stage_kind == ConquestScript::BOSS) return countBefore(2) == 2;
  return place < reach || countBefore(reach) > 0;
}

void RunningConquest::unlock() {
  for (Stage& stage : stages_) stage.stage_lock = !isOpen(stage);
}

void RunningConquest::enrage(double percent) {
  const int before = int(fury_);
  fury_ = std::clamp<double>(fury_ + percent, 0, conquest::mostFury);
  changes_ += int(fury_) != before;
}

// A battle whose report never came is over all the same.
bool RunningConquest::isFighting(const Member& one) const {
  if (one.stage == 0) return false;
  const bool isStronghold = rowOf(stage(one.stage)).stage_kind == ConquestScript::CONTROL;
  const int longest = battleTimeLimit * (isStronghold ? conquest::strongholdRounds : 2);  // with all slow motion
  return played_ < one.since + longest && (!one.away || played_ < *one.away + patience);
}

bool RunningConquest::isAwaited(const Member& one) const {
  if (one.isRival || !isFighting(one)) return false;
  return !isWon() || (!one.away && played_ < wonAt_ + farewell);
}

int RunningConquest::fightersOn(const Stage& stage) const {
  return int(
      std::ranges::count_if(members_, [&](const Member& one) { return one.stage == stage.id && isFighting(one); }));
}

bool RunningConquest::hasPlayer(const Stage& stage) const {
  return std::ranges::any_of(
      members_, [&](const Member& one) { return one.stage == stage.id && !one.isRival && isFighting(one); });
}

bool RunningConquest::isWon() const { return isConquered(stages_.back()); }

bool RunningConquest::isOver() const {
  const auto isExpected = [this](const Member& one) { return isAwaited(one); };
  return (isWon() || played_ >= conquest::gameTime) && std::ranges::none_of(members_, isExpected);
}

// A player's battle.

void RunningConquest::begin(const std::string& nickname, int id) {
  Member& fighter = member(nickname);
  Stage& stage = named(id);
  require(played_ < conquest::gameTime && !isWon(), Error::ConquestOver);
  require(!stage.stage_lock, Error::Locked);
  require(!isConquered(stage), Error::StageConquered);
  require(fighter.points >= 1, Error::NoActionPoint);
  fighter.points -= 1;
  fighter.stage = id;
  ++changes_;
  fighter.since = played_;
  forgetBlows(fighter);
  fighter.hasFelled = false;
  fighter.bossThen = splitPlaces(stage.named_hp);
  fighter.leftThen = leftOf(stage);
  makeWay(stage);
}

// Friends see their boss weaken by the blows of all, and it falls for everybody at once. What a single player has
// beaten, his report tells.
void RunningConquest::strike(const std::string& nickname, Blows blows) {
  Member& fighter = member(nickname);
  require(fighter.stage != 0, Error::NoBattle);
  Stage& stage = named(fighter.stage);
  if (!rowOf(stage).isBossStage()) return;
  if (isConquered(stage)) {
    blows.whole = std::min<std::int64_t>(blows.whole, fighter.bossThen.front());
    return book(fighter, stage, blows);
  }
  const bool fallsWithPart = wearParts(fighter, stage, blows);
  const int doubled = fighter.doubled + tearOff(fighter, stage, blows.torn);
  const bool falls = fallsWithPart || fellTogether(fighter, stage, blows.whole - doubled);
  setWounds(fighter, stage, blows.whole, doubled);
  blows.whole = fighter.wounds;
  book(fighter, stage, blows);
  if (!falls) return;
  ++changes_;
  conquer(stage);
}

RunningConquest::Blows RunningConquest::blowsBy(const std::string& nickname,
                                                const ConquestGameData::Blows& told) const {
  const Member* const fighter = find(nickname);
  require(fighter && fighter->stage != 0, Error::NoBattle);
  require(told.wounds >= 0, Error::BadRequest);
  Blows blows{.whole = told.wounds, .torn = fighter->blows.torn};
  const std::vector<int> worn = splitPlaces(told.worn), torn = splitPlaces(told.torn);
  std::int64_t unexplained = directly(blows, stage(fighter->stage));
  for (std::size_t i = 1; i < fighter->bossThen.size(); ++i) {
    const int part = int(i), then = fighter->bossThen[i], worth = worthOfPart(stage(fighter->stage), part);
    if (then == 0) continue;
    const bool isNew = std::ranges::find(torn, part) != torn.end() && !blows.torn.contains(part);
    if (isNew && unexplained >= worth / 10 * 9) {  // the whole boss may have healed a little since
      blows.torn.insert(part);
      unexplained -= worth;
    }
    blows.worn[part] = i <= worn.size() ? std::clamp(worn[i - 1], 0, then) : blows.torn.contains(part) ? then : 0;
  }
  return blows;
}

std::int64_t RunningConquest::directly(const Blows& blows, const Stage& stage) const {
  std::int64_t sum = blows.whole;
  for (const int part : blows.torn) sum -= worthOfPart(stage, part);
  return sum;
}

std::int64_t RunningConquest::struckWith(const Blows& blows, int id) const {
  std::int64_t sum = directly(blows, stage(id));
  for (const auto& [part, wounds] : blows.worn) sum += wounds;
  return sum;
}

// Friends wear down each part together, and it hurts the boss when it has nothing left. Returns whether that was the
// last blow.
bool RunningConquest::wearParts(const Member& fighter, Stage& stage, const Blows& blows) {
  if (isConquered(stage)) return false;
  std::vector<int> hitPoints = splitPlaces(stage.named_hp);
  for (const auto& [part, worn] : blows.worn) {
    int& left = hitPoints[std::size_t(part)];
    if (left == 0) continue;
    const auto before = fighter.blows.worn.find(part);
    left -= worn - (before == fighter.blows.worn.end() ? 0 : before->second);
    const bool isTornByAll = left <= 0 && !blows.torn.contains(part);
    left = std::max(left, isTornByAll ? 0 : 1);
    if (!isTornByAll) continue;
    deedOf(fighter, stage).torn.insert(part);
    hitPoints.front() -= worthOfPart(stage, part);
  }
  const bool isLastBlow = hitPoints.front() <= 0;
  hitPoints.front() = std::max(hitPoints.front(), 1);
  setBoss(stage, hitPoints);
  return isLastBlow;
}

// Two may tear off a part in the same moment: it falls once. Returns what has been struck in vain.
int RunningConquest::tearOff(const Member& fighter, Stage& stage, const std::set<int>& torn) const {
  std::vector<int> hitPoints = splitPlaces(stage.named_hp);
  int doubled = 0;
  for (const int part : torn)
    if (!fighter.blows.torn.contains(part) && std::exchange(hitPoints[std::size_t(part)], 0) == 0)
      doubled += worthOfPart(stage, part);
  setBoss(stage, hitPoints);
  return doubled;
}

// In place of what was known of his battle before. It stays, whether its report will come or not.
void RunningConquest::book(Member& fighter, const Stage& stage, const Blows& blows) {
  Deed& deed = deedOf(fighter, stage);
  deed.done += partOf(stage, directly(blows, stage) - directly(fighter.blows, stage));
  for (const auto& [part, wounds] : fighter.blows.worn) deed.worn[part] -= wounds;
  for (const auto& [part, wounds] : blows.worn) deed.worn[part] += wounds;
  deed.torn.insert(blows.torn.begin(), blows.torn.end());
  fighter.blows = blows;
}

bool RunningConquest::strikes(const Member& one, const Stage& stage) {
  const auto isWorn = [](const auto& part) { return part.second > 0; };
  return one.stage == stage.id && (one.wounds > 0 || std::ranges::any_of(one.blows.worn, isWorn));
}

void RunningConquest::forgetBlows(Member& fighter) {
  fighter.wounds = fighter.doubled = 0;
  fighter.blows = {};
}

int RunningConquest::worthOfPart(const Stage& stage, int part) const {
  return unhurt_.at(stage.id).at(std::size_t(part));
}

int RunningConquest::wholeOf(const Stage& stage) const { return unhurt_.at(stage.id).front(); }

void RunningConquest::setBoss(Stage& stage, const std::vector<int>& hitPoints) const {
  stage.named_hp = joinIds(hitPoints);
  stage.progress = wholeBoss - bossShareLeft(hitPoints.front(), wholeOf(stage));
}

void RunningConquest::setWounds(Member& fighter, Stage& stage, int wounds, int doubled) {
  std::vector<int> hitPoints = splitPlaces(stage.named_hp);
  const int left = leftTo(fighter, stage);
  fighter.doubled = doubled;
  fighter.wounds = std::clamp(wounds, doubled, doubled + std::max(left - 1, 0));
  hitPoints.front() = left - struckBy(fighter);
  setBoss(stage, hitPoints);
  hasNewWounds_ = true;
}

double RunningConquest::partOf(const Stage& stage, std::int64_t wounds) const {
  return wounds == 0 ? 0 : double(wounds) / wholeOf(stage);
}

// Of the boss, by all others.
int RunningConquest::leftTo(const Member& fighter, const Stage& stage) const {
  return hitPointsOf(stage) + struckBy(fighter);
}

Outcome RunningConquest::end(const std::string& nickname, BattleReport report, int foes) {
  Member& fighter = member(nickname);
  require(fighter.stage != 0, Error::NoBattle);
  Stage& stage = named(fighter.stage);
  const bool won = isVictory(report, stage.id);
  double done = 0;
  bool isDown = won;
  if (rowOf(stage).isBossStage()) {
    Blows blows = blowsIn(report, fighter, stage);
    isDown |= wearParts(fighter, stage, blows);
    const int doubled = fighter.doubled + tearOff(fighter, stage, blows.torn);
    if (won) blows.whole = std::max<std::int64_t>(blows.whole, leftTo(fighter, stage) + doubled);  // all that was left
    report.wounds = {{stage.named_id, blows.whole - doubled}};
    report.fallen.clear();                                     // all about its parts is booked
    if (!isConquered(stage)) setWounds(fighter, stage, 0, 0);  // now all of them are told again
    book(fighter, stage, blows);
    isDown |= fellTogether(fighter, stage, blows.whole - doubled);
    done = partOf(stage, directly(blows, stage)) + ofFallenParts(stage, {blows.worn.begin(), blows.worn.end()});
  }
  fighter.kills += report.kills;
  fighter.deaths += report.deaths;
  fighter.supplies += rewards::supplies(report.supplyBoxes);
  const int progress = progressBy(report, stage, isDown);
  if (!rowOf(stage).isBossStage()) {
    done = std::min(partDone(report, stage, progress, foes), fighter.leftThen);
    deedOf(fighter, stage).done += done;
  }
  return settle(fighter, stage, isDown, progress, std::clamp(done, 0.0, fighter.leftThen),
                won && hasDoneMission(stage.mission, report));
}

void RunningConquest::forgetBattle(const std::string& nickname) {
  Member& fighter = member(nickname);
  changes_ += std::exchange(fighter.stage, 0) != 0;
  forgetBlows(fighter);
  payDeeds();
}

void RunningConquest::undoBattle(const std::string& nickname) {
  Member& fighter = member(nickname);
  if (fighter.stage != 0 && fighter.wounds == 0) returnPoint(fighter);
  forgetBattle(nickname);
}

int RunningConquest::progressBy(const BattleReport& report, Stage& stage, bool won) {
  const ConquestScript& row = rowOf(stage);
  if (row.isBossStage()) return wound(report, stage, won);
  if (row.stage_kind != ConquestScript::CONTROL) return won ? std::max(1, report.survivors()) : 0;
  return pointsOfARound * (won ? conquest::strongholdRounds : roundsHeld(report));
}

// Whoever stops at the cards has held one more round than cards were chosen.
int RunningConquest::roundsHeld(const BattleReport& report) const {
  constexpr int most = conquest::strongholdRounds - 1;
  const int closed = std::min(report.roundsClosed, most);
  const bool isNextHeld = report.survivors() > 0 && report.beats(foesOfStronghold(tables_, closed + 1));
  return std::min(closed + isNextHeld, most);
}

// Wounds that are struck side by side add up: whoever takes from a boss what others have left of it meanwhile has
// beaten it, even if his own heroes fell.
bool RunningConquest::fellTogether(const Member& fighter, const Stage& stage, std::int64_t wounds) const {
  const auto strikesToo = [&](const Member& one) { return &one != &fighter && strikes(one, stage); };
  const int left = leftTo(fighter, stage);
  const bool isHelped = left < fighter.bossThen.front() || std::ranges::any_of(members_, strikesToo);
  return isHelped && wounds >= std::max(left, 1);
}

Stage RunningConquest::stageFor(const std::string& nickname) const {
  const Member* const fighter = find(nickname);
  require(fighter && fighter->stage != 0, Error::NoBattle);
  Stage own = stage(fighter->stage);
  if (!rowOf(own).isBossStage()) return own;
  std::vector<int> hitPoints = splitPlaces(own.named_hp);
  hitPoints.front() = leftTo(*fighter, own);
  setBoss(own, hitPoints);
  return own;
}

// Who is called back from a stage that others have conquered has helped by those whom he has beaten there.
double RunningConquest::partDone(const BattleReport& report, const Stage& stage, int progress, int foes) const {
  const ConquestScript& row = rowOf(stage);
  if (progress == 0 && foes > 0 && isConquered(stage)) return double(report.kills) / foes;
  return double(progress) / row.goal();
}

// What the whole boss loses by the fall of a part belongs to all who have struck that part, also in earlier battles.
double RunningConquest::ofFallenParts(const Stage& stage, const std::map<int, std::int64_t>& worn) const {
  const Deeds& deeds = deedsAt(stage);
  double sum = 0;
  for (const auto& [part, wounds] : worn) {
    const auto hasTorn = [&](const auto& one) { return one.second.torn.contains(part); };
    if (std::ranges::none_of(deeds, hasTorn)) continue;
    std::int64_t all = 0;
    for (const auto& [who, deed] : deeds) all += deed.worn.contains(part) ? deed.worn.at(part) : 0;
    if (all > 0) sum += partOf(stage, worthOfPart(stage, part)) * double(wounds) / double(all);
  }
  return sum;
}

double RunningConquest::doneBy(const Stage& stage, const Deed& deed) const {
  return deed.done + ofFallenParts(stage, deed.worn);
}

// The log says what healing was offered; what was taken, the player has told. Parts also fall with the whole boss, and
// by a friend's blow.
RunningConquest::Blows RunningConquest::blowsIn(const BattleReport& report, const Member& fighter,
                                                const Stage& stage) const {
  const auto struck = [&](int unit, std::int64_t told, int then) {
    return std::min<std::int64_t>(std::clamp(told, report.woundsOf(unit), report.damageTo(unit)), then);
  };
  const std::vector<int>&then = fighter.bossThen, now = splitPlaces(stage.named_hp);
  Blows blows{.whole = struck(stage.named_id, fighter.wounds, then.front()), .torn = fighter.blows.torn};
  const bool stillStands = !isVictory(report, stage.id) && !report.fallen.contains(stage.named_id);
  const SummonScript* const boss = tables_.summons.find(stage.named_id);
  const std::vector<int> units = boss ? boss->units() : std::vector<int>();
  for (std::size_t i = 1; i < std::min(units.size(), then.size()); ++i) {
    if (then[i] == 0) continue;
    const int part = int(i);
    const bool isWornDown = report.damageTo(units[i]) >= then[i], wasWhole = now[i] > 0 && stillStands;
    if (report.fallen.contains(units[i]) && (isWornDown || wasWhole)) blows.torn.insert(part);
    const auto known = fighter.blows.worn.find(part);
    blows.worn[part] = int(struck(units[i], known == fighter.blows.worn.end() ? 0 : known->second, then[i]));
  }
  return blows;
}

// Returns the percent that the boss has lost.
int RunningConquest::wound(const BattleReport& report, Stage& stage, bool won) {
  const SummonScript* const boss = tables_.summons.find(stage.named_id);
  const std::vector<int> hitPoints =
      report.hitPointsLeft(boss ? boss->units() : std::vector{stage.named_id}, splitPlaces(stage.named_hp), won);
  stage.named_hp = joinIds(hitPoints);
  const int left = bossShareLeft(hitPoints.front(), wholeOf(stage));
  return std::max(0, wholeBoss - left - stage.progress);
}

int RunningConquest::worthOf(const Stage& stage) const {
  const ConquestScript& row = rowOf(stage);
  if (&stage == &stages_.back()) return worthOfTheKing;
  switch (row.stage_kind) {
    case ConquestScript::CONTROL: return worthOfAStronghold;
    case ConquestScript::HIDDEN: return worthOfAHiddenStage;
    case ConquestScript::NAMED: return worthOfARaid;
    default: return row.isBossStage() ? worthOfABoss : worthOfAStage;
  }
}

Outcome RunningConquest::settle(Member& fighter, Stage& stage, bool won, int progress, double done,
                                bool isMissionDone) {
  const ConquestScript& row = rowOf(stage);
  const bool wasConquered = isConquered(stage), wasDecided = wasConquered || isWon();
  Outcome& outcome = fighter.last;
  outcome = {.stage = stage.id, .progress = std::clamp(progress, 0, row.goal() - stage.progress)};
  stage.progress += outcome.progress;
  if (!wasConquered && isConquered(stage)) conquer(stage);
  outcome.hasConquered = fighter.hasFelled || (!wasConquered && isConquered(stage));
  // The party has, and not without this battle.
  outcome.won = won || outcome.hasConquered || (wasDecided && done > 0);
  outcome.done = done;
  outcome.hasDoneMission = isMissionDone && hasMission(row);
  outcome.contribute = worthOfAMission * outcome.hasDoneMission;

  fighter.stage = 0;
  fighter.ended = played_;
  fighter.contribute += outcome.contribute;
  ++changes_;
  forgetBlows(fighter);
  payDeeds();

  const bool hasHelped = won || outcome.hasConquered || outcome.contribute > 0;
  outcome.isVoid = wasDecided && !(outcome.won && hasHelped);
  if (outcome.isVoid) {
    outcome.won = false;
    returnPoint(fighter);
    return outcome;
  }
  ++fighter.battles;
  fighter.victories += outcome.won;
  fighter.missions += outcome.hasDoneMission;
  fighter.hiddenPlaces += outcome.hasConquered && row.stage_kind == ConquestScript::HIDDEN;
  const bool isInVain = outcome.progress == 0 || row.stage_kind != ConquestScript::CONTROL;
  if (!outcome.won && isInVain) enrage(conquest::furyOfADefeat);
  records_.push_back({stage.id, outcome.won, fighter.nickname, engine::Date::utcNow()});
  if (records_.size() > recordsKept) records_.erase(records_.begin());
  return outcome;
}

void RunningConquest::conquer(Stage& stage) {
  if (rowOf(stage).isBossStage()) {
    for (Member& one : members_) one.hasFelled |= strikes(one, stage);
    setBoss(stage, std::vector<int>(splitPlaces(stage.named_hp).size()));
  }
  stage.progress = rowOf(stage).goal();
  stage.signal = ConquestGameData::None;
  if (&stage == &stages_.back()) wonAt_ = played_;
  enrage(conquest::furyOfAConquest);
  unlock();
  if (rowOf(stage).isBossStage()) shareVictory(stage);
}

void RunningConquest::shareVictory(const Stage& stage) {
  for (Member& one : members_) {
    const bool hasHelped = one.last.stage == stage.id && one.last.done > 0 && played_ <= one.ended + lateVictory;
    if (!hasHelped || one.last.won || strikes(one, stage)) continue;  // who fights there again wins that battle
    one.last.won = one.last.hasConquered = true;
    ++one.victories;
  }
}

bool RunningConquest::isRival(const std::string& nickname) const {
  const Member* const member = find(nickname);
  return member && member->isRival;
}

void RunningConquest::payDeeds() {
  for (const Stage& stage : stages_) payDeeds(stage);
}

const RunningConquest::Deeds& RunningConquest::deedsAt(const Stage& stage) const {
  return deeds_[std::size_t(&stage - stages_.data())];
}

RunningConquest::Deed RunningConquest::deedBy(const std::string& nickname, const Stage& stage) const {
  const Deeds& deeds = deedsAt(stage);
  const auto own = deeds.find(nickname);
  return own == deeds.end() ? Deed() : own->second;
}

RunningConquest::Deed& RunningConquest::deedOf(const Member& one, const Stage& stage) {
  return deeds_[std::size_t(&stage - stages_.data())][one.nickname];
}

// A stage pays each by what he has done there, whoever reports it first. Side by side that can be more than there was
// to do: then each has his share. As long as others fight there, as much as they can still do is kept for them. Rivals
// help against the king for nothing.
void RunningConquest::payDeeds(const Stage& stage) {
  Deeds& deeds = deeds_[std::size_t(&stage - stages_.data())];
  if (deeds.empty()) return;
  const auto isExpected = [&](const Member& one) { return one.stage == stage.id && isAwaited(one); };
  const auto isPaid = [&](const std::string& who) { return &stage != &stages_.back() || !isRival(who); };
  double all = 0;
  std::map<std::string, double> done;
  for (const auto& [who, deed] : deeds) all += done[who] = isPaid(who) ? std::max(doneBy(stage, deed), 0.0) : 0;
  // Of a boss it is known already what each has struck.
  const auto isUnknown = [&](const Member& one) {
    return isExpected(one) && !(rowOf(stage).isBossStage() && strikes(one, stage));
  };
  for (const Member& one : members_) all += isUnknown(one) ? one.leftThen : 0;
  if (!isConquered(stage) || std::ranges::any_of(members_, isExpected)) all = std::max(all, 1.0);

  // Who has more than his share by now keeps it, and the others share the rest.
  int worth = worthOf(stage);
  std::set<std::string> settled;
  const auto shareOf = [&](const std::string& who) { return !settled.contains(who) && all > 0 ? done[who] / all : 0; };
  for (bool isFair = false; !std::exchange(isFair, true);)
    for (const auto& [who, deed] : deeds) {
      if (settled.contains(who) || deed.paid <= worth * shareOf(who)) continue;
      isFair = false;
      settled.insert(who);
      worth -= deed.paid;
      all -= done[who];
    }

  std::vector<double> shares;
  for (const auto& [who, deed] : deeds) shares.push_back(shareOf(who));
  const std::vector<int> dues = inWholeStars(worth, shares);
  int left = worth;
  for (const auto& [who, deed] : deeds) left -= settled.contains(who) ? 0 : deed.paid;
  auto due = dues.begin();
  for (auto& [who, deed] : deeds) {
    const int more = std::clamp(*due++ - deed.paid, 0, left);
    const auto payee = std::ranges::find(members_, who, &Member::nickname);
    if (more == 0 || payee == members_.end() || isExpected(*payee)) continue;
    deed.paid += more;
    left -= more;
    payee->contribute += more;
    if (payee->last.stage == stage.id) payee->last.contribute += more;
    ++changes_;
  }
}

// Each member has one signal, and a stage the first that was given there.
void RunningConquest::giveSignal(const std::string& nickname, int id, ConquestGameData::SignalKind kind) {
  member(nickname);
  Stage& stage = named(id);
  require(kind == ConquestGameData::Battle || kind == ConquestGameData::Help, Error::BadRequest);
  if (stage.signal != ConquestGameData::None || isConquered(stage)) return;
  for (std::size_t i = 0; i < stages_.size(); ++i)
    if (stages_[i].signal != ConquestGameData::None && signalGivers_[i] == nickname)
      stages_[i].signal = ConquestGameData::None;
  stage.signal = kind;
  signalGivers_[std::size_t(&stage - stages_.data())] = nickname;
}

// Action points.

int RunningConquest::priceOfPoints(const std::string& nickname) const {
  const Member* const buyer = find(nickname);
  require(buyer, Error::NoParty);
  require(played_ < conquest::gameTime, Error::ConquestOver);
  return conquest::actionPointPrice.at(std::size_t(grade_)) * (conquest::mostActionPoints - int(buyer->points));
}

void RunningConquest::returnPoint(Member& one) {
  one.points = std::min<double>(one.points + 1, conquest::mostActionPoints);
}

void RunningConquest::fillPoints(const std::string& nickname) { member(nickname).points = conquest::mostActionPoints; }

// Time.

void RunningConquest::passTime(double seconds) {
  while (seconds > 0 && !isOver()) {
    const double step = std::min(seconds, 1.0);
    seconds -= step;
    const int second = int(played_);
    played_ += step;
    const bool isNewSecond = int(played_) != second;
    if (isNewSecond) changes_ += std::exchange(hasNewWounds_, false);
    const auto players = std::size_t(std::ranges::count(members_, false, &Member::isRival));
    if (played_ < conquest::gameTime && players > 0) enrage(conquest::furyOfAMinute.at(players - 1) * step / 60);
    for (Member& one : members_) {
      const int before = int(one.points);
      one.points = std::min<double>(one.points + growth(step), conquest::mostActionPoints);
      changes_ += int(one.points) != before;
      if (one.isRival && !isWon() && played_ >= one.until) lead(one);
    }
    if (isNewSecond || isOver()) payDeeds();
  }
}

// Rivals. Their battles are drawn, with the chances of a party as strong as its grade asks.

// They leave a stage to the player who comes there, and look for another one.
void RunningConquest::makeWay(const Stage& stage) {
  if (&stage == &stages_.back()) return;
  for (Member& one : members_) {
    if (!one.isRival || one.stage != stage.id) continue;
    one.stage = 0;
    one.until = played_;
    returnPoint(one);
  }
}

void RunningConquest::lead(Member& rival) {
  if (rival.stage != 0) return fightFor(rival);
  Stage* const stage = played_ < conquest::gameTime && rival.points >= 1 ? choice(rival) : nullptr;
  if (!stage) return;
  rival.points -= 1;
  rival.stage = stage->id;
  ++changes_;
  rival.since = played_;
  const ConquestScript::StageKind kind = rowOf(*stage).stage_kind;
  const auto [least, most] = kind == ConquestScript::CONTROL ? std::pair(220, 330)
                             : kind == ConquestScript::NAMED ? std::pair(90, 210)
                                                             : std::pair(55, 120);
  rival.until = played_ + dice_.between(least, most);
}

// A marked one comes first; else any that nobody fights for yet, the nearer to the throne the likelier. Strongholds
// take long, and wait for a signal.
Stage* RunningConquest::choice(const Member& rival) {
  std::vector<Stage*> open;
  for (Stage& stage : stages_) {
    if (stage.stage_lock || isConquered(stage)) continue;
    if (&stage == &stages_.back()) {
      if (helpLeft(rival) > 0) return &stage;
      continue;
    }
    if (hasPlayer(stage)) continue;
    if (stage.signal != ConquestGameData::None) return &stage;
    if (rowOf(stage).stage_kind != ConquestScript::CONTROL && fightersOn(stage) == 0) open.push_back(&stage);
  }
  if (open.empty()) return nullptr;
  const int last = int(open.size()) - 1;
  return open[std::size_t(std::max(dice_.between(0, last), dice_.between(0, last)))];
}

double RunningConquest::helpLeft(const Member& rival) const {
  double own = 0, all = 0;
  for (const auto& [who, deed] : deeds_.back()) {
    own += who == rival.nickname ? deed.done : 0;
    all += isRival(who) ? deed.done : 0;
  }
  const double left = std::min(mostHelp - own, mostHelpInAll - all);
  return left > 0.01 ? left : 0;
}

void RunningConquest::fightFor(Member& rival) {
  Stage& stage = named(rival.stage);
  const ConquestScript& row = rowOf(stage);
  const double chance = firstChance - chanceLostAStage * (stage.id - 1) + chanceWonAConquest * conquered();
  const bool isStrong = dice_.chance(int(std::clamp(chance, 10.0, 90.0)));
  const bool isThrone = &stage == &stages_.back(), won = isStrong && !isThrone;
  const double before = leftOf(stage);
  int progress = won ? row.goal() : 0;
  if (row.goal() == lineup::members) progress = won ? dice_.between(3, 5) : 0;
  if (row.stage_kind == ConquestScript::CONTROL && !won) progress = pointsOfARound * dice_.between(1, 3);
  double done = std::min(double(progress) / row.goal(), before);
  if (row.isBossStage() && !won) {
    const int whole = wholeOf(stage);
    const double share = (isStrong ? wholeBoss : dice_.between(15, 50)) * before / wholeBoss;
    BattleReport report;
    report.wounds[stage.named_id] = std::int64_t(whole * (isThrone ? std::min(share, helpLeft(rival)) : share));
    progress = wound(report, stage, false);
    done = before - leftOf(stage);
  }
  deedOf(rival, stage).done += done;
  const Outcome outcome = settle(rival, stage, won, progress, done, won);
  rival.until = played_ + shortestRest + (longestRest - shortestRest) * dice_.fraction();
  if (onRivalsBattle) onRivalsBattle(rival.nickname, outcome);
}

// Who goes early has the share of his own deeds, and of the party's once the time is up: nothing more can be conquered
// but by those who still fight.
rewards::Conquest RunningConquest::shareOf(const Member& member) const {
  const bool hasPart = member.battles > 0 && (isWon() || played_ >= conquest::gameTime);
  return {.grade = grade_,
          .contribute = member.contribute,
          .stages = hasPart ? conquered() : 0,
          .won = hasPart && isWon(),
          .supplies = member.supplies};
}

// What the party is told.

ConquestGameData RunningConquest::describe() const {
  ConquestGameData told{.time = float(std::max(0.0, conquest::gameTime - played_)),
                        .fury = int(fury_),
                        .stages = stages_,
                        .members = {members_.begin(), members_.end()},
                        .records = records_};
  for (std::size_t i = 0; i < stages_.size(); ++i) {
    Stage& stage = told.stages[i];
    stage.play_count = fightersOn(stage);
    const auto giver = std::ranges::find(members_, signalGivers_[i], &Member::nickname);
    if (stage.signal != ConquestGameData::None && giver != members_.end())
      stage.signal_number = 1 + int(giver - members_.begin());
  }
  for (std::size_t i = 0; i < members_.size(); ++i) {
    if (!isWon()) told.members[i].share = rewards::conquest({tables_, dice_}, shareOf(members_[i])).gold;
    const double points = members_[i].points, growing = points - std::floor(points);
    told.members[i].action_point = int(points);
    const Blows& blows = members_[i].blows;
    told.members[i].torn = joinIds({blows.torn.begin(), blows.torn.end()});
    std::vector<int> worn;
    for (const auto& [part, wounds] : blows.worn) {
      worn.resize(std::size_t(part));
      worn.back() = wounds;
    }
    told.members[i].worn = joinIds(worn);
    told.members[i].next_point =
        points >= conquest::mostActionPoints ? 0 : int(std::ceil((1 - growing) * conquest::actionPointTime));
  }
  return told;
}
