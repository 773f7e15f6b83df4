#include "server/community/running_conquest.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "core/base/id_list.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "rules/battles.h"
#include "rules/conquest.h"
#include "rules/errors.h"
#include "server/battle_report.h"
#include "server/foes.h"
#include "server/game_tables.h"
#include "server/keep.h"
#include "server/refusal.h"

using Outcome = RunningConquest::Outcome;

namespace {

constexpr std::size_t recordsKept = 50;
constexpr double patience = 60;         // seconds for which the game waits for the battle of a disconnected player
constexpr double finalBattleTime = 10;  // seconds for which it waits for running battles after the king's fall
// Seconds. Players who have damaged a boss also win if they left it no longer than this before its fall.
constexpr double lateVictory = 30;

// Returns the part of an action point that grows in this time. It is slightly more, so that many small steps add up to
// a whole point.
double growth(double seconds) { return (seconds + 1e-9) / conquest::actionPointTime; }

double sumOf(const StageStars::Deeds& deeds) {
  return std::accumulate(deeds.begin(), deeds.end(), 0.0,
                         [](double sum, const auto& deed) { return sum + deed.second; });
}

}  // namespace

RunningConquest::RunningConquest(const GameTables& tables, Dice& dice, int grade)
    : tables_(tables), dice_(dice), grade_(grade), fury_(conquest::firstFury), map_(tables, grade) {
  for (const ConquestMap::Stage& stage : map_.stages()) {
    const ConquestScript& row = map_.rowOf(stage.id);
    stars_.emplace(stage.id, StageStars(row));
    if (row.isBossStage()) bosses_.emplace(stage.id, splitPlaces(stage.named_hp));
  }
}

// ---- Members

void RunningConquest::enter(const std::string& nickname, bool isRival, bool isAway) {
  Member member;
  member.nickname = nickname;
  member.points = conquest::firstActionPoints;
  member.until = played_ + ConquestRivals::shortestRest;
  member.isMissing = isAway;
  if (isAway) member.away = played_;
  members_.push_back(member);
  if (isRival) rivals_.insert(nickname);
}

// Removes a member, and the signal with which he has marked a stage for the party: no other member could replace it.
void RunningConquest::leave(const std::string& nickname) {
  leaveStage(member(nickname));
  map_.unmark(nickname);
  ++changes_;
  std::erase_if(members_, [&](const Member& one) { return one.nickname == nickname; });
  payStars();
}

void RunningConquest::setAway(const std::string& nickname, bool isAway) {
  Member& one = member(nickname);
  one.away = isAway ? std::optional(played_) : std::nullopt;
  one.isMissing &= isAway;
  if (isAway && bossAt(one.stage)) damageBoss(one, false);  // the battle's report may never come
  ++changes_;
  payStars();
}

const RunningConquest::Member* RunningConquest::find(const std::string& nickname) const {
  const auto found = std::ranges::find(members_, nickname, &Member::nickname);
  return found == members_.end() ? nullptr : &*found;
}

RunningConquest::Member& RunningConquest::member(const std::string& nickname) {
  require(find(nickname), Error::NoParty);
  return const_cast<Member&>(*find(nickname));
}

const RunningConquest::Member& RunningConquest::inBattle(const std::string& nickname) const {
  const Member* const member = find(nickname);
  require(member && member->stage != 0, Error::NoBattle);
  return *member;
}

// Whether the member is in a battle. A battle whose report never comes counts as over after some time.
bool RunningConquest::isFighting(const Member& one) const {
  if (one.stage == 0) return false;
  const bool isStronghold = map_.rowOf(one.stage).stage_kind == ConquestScript::CONTROL;
  // With slow motion a battle can take twice its time limit.
  const int longest = battleTimeLimit * (isStronghold ? conquest::strongholdRounds : 2);
  return played_ < one.since + longest && (!one.away || played_ < *one.away + patience);
}

bool RunningConquest::isAwaited(const Member& one) const {
  if (isRival(one.nickname) || !isFighting(one)) return false;
  return !isWon() || (!one.away && played_ < wonAt_ + finalBattleTime);
}

std::map<int, ConquestRivals::Crowd> RunningConquest::crowds() const {
  std::map<int, ConquestRivals::Crowd> crowds;
  for (const Member& one : members_)
    if (isFighting(one)) ++(isRival(one.nickname) ? crowds[one.stage].rivals : crowds[one.stage].players);
  return crowds;
}

bool RunningConquest::isOver() const {
  const auto isExpected = [this](const Member& one) { return isAwaited(one); };
  return (isWon() || played_ >= conquest::gameTime) && std::ranges::none_of(members_, isExpected);
}

void RunningConquest::enrage(double percent) {
  const int before = int(fury_);
  fury_ = std::clamp<double>(fury_ + percent, 0, conquest::mostFury);
  changes_ += int(fury_) != before;
}

// ---- Battles of players

void RunningConquest::begin(const std::string& nickname, int id) {
  Member& fighter = member(nickname);
  const ConquestMap::Stage& stage = map_.stage(id);
  // An unreported battle has never started at the client: the reply was late, and the player has asked again.
  takeBack(nickname);
  require(played_ < conquest::gameTime && !isWon(), Error::ConquestOver);
  require(!stage.stage_lock, Error::Locked);
  require(!map_.isConquered(id), Error::StageConquered);
  require(fighter.points >= 1, Error::NoActionPoint);
  fighter.points -= 1;
  fighter.stage = id;
  ++changes_;
  fighter.since = played_;
  fighter.found = leftOf(id);
  fighter.hasResult = false;
  if (BossFight* const boss = bossAt(id)) boss->begin(nickname);
  if (!isRival(nickname)) makeWay(id);
}

BossFight* RunningConquest::bossAt(int stage) {
  const auto boss = bosses_.find(stage);
  return boss == bosses_.end() ? nullptr : &boss->second;
}

const BossFight* RunningConquest::bossAt(int stage) const { return const_cast<RunningConquest*>(this)->bossAt(stage); }

void RunningConquest::setDamage(const std::string& nickname, const BossFight::HitPoints& damage) {
  if (BossFight* const boss = bossAt(inBattle(nickname).stage)) boss->setDamage(nickname, damage);
}

// Counts a player's damage to the boss. It adds up with that of all other players.
void RunningConquest::damageBoss(const Member& fighter, bool isVictory) {
  const int id = fighter.stage;
  BossFight& boss = *bossAt(id);
  boss.count(fighter.nickname);
  if (isVictory) boss.dealRest(fighter.nickname);
  const bool falls = !map_.isConquered(id) && (isVictory || boss.isBeatenTogether(fighter.nickname));
  if (falls) boss.fall();
  map_.setBoss(id, boss.left(), boss.whole().front());
  if (!falls) return;
  recordConquest(id);
  // Players who have just left this boss have won, too. Those who fight it again win their new battle instead.
  for (Member& one : members_) {
    const bool hasHelped = one.last.stage == id && one.last.done > 0 && played_ <= one.ended + lateVictory;
    if (!hasHelped || one.last.won || boss.hasDamaged(one.nickname)) continue;
    one.last.won = one.last.hasConquered = true;
    countVictory(one, id);
  }
}

void RunningConquest::recordConquest(int id) {
  if (id == conquest::throne) wonAt_ = played_;
  enrage(conquest::furyOfAConquest);
  ++changes_;
}

// A boss counts as one victory, however many battles a player has fought against it.
void RunningConquest::countVictory(Member& one, int id) {
  one.victories += !bossAt(id) || one.beatenBosses.insert(id).second;
}

bool RunningConquest::isVictory(const BattleReport& report, int id) const {
  const ConquestScript::StageKind kind = map_.rowOf(id).stage_kind;
  const bool isArena = kind == ConquestScript::CONTROL || kind == ConquestScript::NAMED;
  return report.ending && (!isArena || *report.ending == 1);
}

Outcome RunningConquest::end(const std::string& nickname, const BattleReport& report,
                             const BossFight::HitPoints& damage, int foes) {
  const ConquestMap::Stage& stage = map_.stage(inBattle(nickname).stage);
  Member& fighter = member(nickname);
  const ConquestScript& row = map_.rowOf(stage.id);
  const bool isWon = isVictory(report, stage.id);
  fighter.kills += report.kills;
  fighter.deaths += report.deaths;
  fighter.supplies += rewards::supplies(report.supplyBoxes);
  if (bossAt(stage.id)) {
    if (!damage.empty()) setDamage(nickname, damage);
    return finish(fighter, countAtBoss(fighter, isWon));
  }
  const int progress = progressBy(report, stage.id);
  // A battle is reported before its end if others have conquered the stage. Its share is that of the enemies that have
  // been beaten until then.
  const bool isUnfinished = progress == 0 && foes > 0 && map_.isConquered(stage.id);
  const double done = isUnfinished ? double(report.kills) / foes : double(progress) / row.goal();
  Outcome outcome = countAtStage(fighter, isWon, progress, done);
  outcome.hasDoneMission = isWon && row.hasMission() && StageStars::isDone(stage.mission, report);
  return finish(fighter, outcome);
}

int RunningConquest::progressBy(const BattleReport& report, int id) const {
  const ConquestScript& row = map_.rowOf(id);
  const bool isWon = isVictory(report, id);
  if (row.stage_kind != ConquestScript::CONTROL) return isWon ? std::max(1, report.survivors()) : 0;
  return row.goal() / conquest::strongholdRounds * (isWon ? conquest::strongholdRounds : roundsHeld(report));
}

// Returns how many rounds were held: those after which a card was chosen, and the next one if its enemies have all
// fallen and a hero has survived.
int RunningConquest::roundsHeld(const BattleReport& report) const {
  constexpr int most = conquest::strongholdRounds - 1;
  const int closed = std::min(report.roundsClosed, most);
  const bool isNextHeld = report.survivors() > 0 && report.beats(foesOfStronghold(tables_, closed + 1));
  return std::min(closed + isNextHeld, most);
}

Outcome RunningConquest::countAtBoss(const Member& fighter, bool isWon) {
  const int id = fighter.stage;
  Outcome outcome{{.stage = id, .won = isWon}, 0, isDecided(id)};
  damageBoss(fighter, isWon);
  const BossFight& boss = *bossAt(id);
  const int whole = boss.whole().front();
  outcome.progress =
      std::max(0, bossShareLeft(boss.leftWithout(fighter.nickname), whole) - bossShareLeft(boss.left().front(), whole));
  outcome.done = boss.doneInBattle(fighter.nickname);
  outcome.hasConquered = boss.hasFallenTo(fighter.nickname);
  return outcome;
}

Outcome RunningConquest::countAtStage(const Member& fighter, bool isWon, int progress, double done) {
  const int id = fighter.stage, before = map_.stage(id).progress;
  Outcome outcome{{.stage = id, .won = isWon}, std::min(done, fighter.found), isDecided(id)};
  deeds_[id][fighter.nickname] += outcome.done;
  map_.advance(id, progress);
  outcome.progress = map_.stage(id).progress - before;
  outcome.hasConquered = outcome.progress > 0 && map_.isConquered(id);
  if (outcome.hasConquered) recordConquest(id);
  return outcome;
}

// Ends a battle for its player. Whether he has won is only certain once he has got his stars: a player who has helped
// others to conquer the stage has won, too.
const Outcome& RunningConquest::finish(Member& fighter, const Outcome& outcome) {
  Outcome& last = fighter.last = outcome;
  last.stars = StageStars::ofAMission * last.hasDoneMission;
  fighter.stars += last.stars;
  fighter.ended = played_;
  fighter.hasResult = true;
  leaveStage(fighter);
  last.won |= last.hasConquered || (last.wasDecided && last.done > 0 && last.stars > 0);
  last.isVoid = last.wasDecided && !last.won;
  countForPlayer(fighter);
  return last;
}

void RunningConquest::countForPlayer(Member& fighter) {
  const Outcome& battle = fighter.last;
  if (battle.isVoid) return returnPoint(fighter);
  ++fighter.battles;
  if (battle.won) countVictory(fighter, battle.stage);
  const bool isInVain = battle.progress == 0 || map_.rowOf(battle.stage).stage_kind != ConquestScript::CONTROL;
  if (!battle.won && isInVain) enrage(conquest::furyOfADefeat);
  keepLast(records_, {battle.stage, battle.won, fighter.nickname, engine::Date::utcNow()}, recordsKept);
}

// Takes a player out of his battle. His damage to the boss still counts. His call for help ends, as it would be in
// vain.
void RunningConquest::leaveStage(Member& fighter) {
  if (fighter.stage != 0) {
    const bool hasCalled = map_.markedBy(fighter.stage) == fighter.nickname;
    if (hasCalled && map_.stage(fighter.stage).signal == ConquestGameData::Help) map_.unmark(fighter.nickname);
    if (BossFight* const boss = bossAt(fighter.stage)) boss->end(fighter.nickname);
    fighter.stage = 0;
    ++changes_;
  }
  payStars();
}

// Ends a battle without a report. Whether its boss was beaten is known from the damage. At the end of the game, a
// battle that has damaged a boss gets a result, because its report comes too late to be counted.
void RunningConquest::endUnreported(const std::string& nickname) {
  Member& fighter = member(nickname);
  const BossFight* const boss = bossAt(fighter.stage);
  if (boss) damageBoss(fighter, false);
  const bool isWon = boss && boss->isBeatenBy(nickname);
  if (isWon || (isOver() && boss && boss->hasDamaged(nickname)))
    finish(fighter, countAtBoss(fighter, isWon));
  else
    leaveStage(fighter);
}

void RunningConquest::takeBack(const std::string& nickname) {
  Member& fighter = member(nickname);
  const BossFight* const boss = bossAt(fighter.stage);
  if (fighter.stage != 0 && !(boss && boss->hasDamaged(nickname))) returnPoint(fighter);
  endUnreported(nickname);
}

int RunningConquest::stageOf(const std::string& nickname) const { return inBattle(nickname).stage; }

// ---- Shares and stars

double RunningConquest::leftOf(int id) const {
  if (const BossFight* const boss = bossAt(id)) return double(boss->left().front()) / boss->whole().front();
  return 1 - double(map_.stage(id).progress) / map_.rowOf(id).goal();
}

StageStars::Deeds RunningConquest::deedsAt(int id) const {
  if (const BossFight* const boss = bossAt(id)) return boss->deeds();
  const auto deeds = deeds_.find(id);
  return deeds == deeds_.end() ? StageStars::Deeds() : deeds->second;
}

int RunningConquest::percentAt(int id, const std::string& nickname) const {
  const StageStars::Deeds deeds = deedsAt(id);
  const auto own = deeds.find(nickname);
  if (own == deeds.end() || own->second == 0) return 0;
  const double gone = 100.0 * map_.stage(id).progress / map_.rowOf(id).goal() / sumOf(deeds);
  std::vector<double> parts;
  for (const auto& [who, done] : deeds) parts.push_back(gone * done);
  return inWhole(parts)[std::size_t(std::distance(deeds.begin(), own))];
}

ConquestGameData::Gain RunningConquest::gainOf(const std::string& nickname) const {
  ConquestGameData::Gain gain = find(nickname)->last;
  gain.percentThere = percentAt(gain.stage, nickname);
  gain.starsThere = stars_.at(gain.stage).paidTo(nickname);  // without those for extra tasks
  return gain;
}

void RunningConquest::payStars() {
  for (auto& [id, stars] : stars_) payStars(id, stars);
}

// Pays the stars of a stage that are certain by now. While others fight there, what they can still do is reserved for
// them. Rivals get no stars for the king.
void RunningConquest::payStars(int id, StageStars& stars) {
  StageStars::Deeds deeds = deedsAt(id);
  if (deeds.empty()) return;
  if (id == conquest::throne) std::erase_if(deeds, [this](const auto& deed) { return isRival(deed.first); });
  const auto isExpected = [&](const Member& one) { return one.stage == id && isAwaited(one); };
  double all = sumOf(deeds);
  for (const Member& one : members_)
    if (isExpected(one)) all += one.found;
  if (!map_.isConquered(id) || std::ranges::any_of(members_, isExpected)) all = std::max(all, 1.0);

  const auto canBePaid = [&](const std::string& who) {
    const Member* const payee = find(who);
    return payee && payee->stage != id;  // the stars belong to the battle's result
  };
  for (const auto& [who, news] : stars.shareOut(deeds, all, canBePaid)) {
    Member& payee = member(who);
    payee.stars += news;
    if (payee.last.stage == id) payee.last.stars += news;
    ++changes_;
  }
}

// Returns what a member is paid for: his own stars and supplies and, if he has fought, the party's result. The latter
// only counts once the game is won or its time is up.
rewards::Conquest RunningConquest::shareOf(const Member& member) const {
  const bool hasPart = member.battles > 0 && (isWon() || played_ >= conquest::gameTime);
  return {.grade = grade_,
          .stars = member.stars,
          .stages = hasPart ? map_.conquered() : 0,
          .won = hasPart && isWon(),
          .supplies = member.supplies,
          .battles = member.battles,
          .victories = member.victories,
          .kills = member.kills,
          .deaths = member.deaths};
}

// ---- Signals and action points

void RunningConquest::giveSignal(const std::string& nickname, int id, ConquestGameData::SignalKind kind) {
  member(nickname);
  map_.mark(nickname, id, kind);
}

int RunningConquest::priceOfPoints(const std::string& nickname) const {
  const Member* const buyer = find(nickname);
  require(buyer, Error::NoParty);
  require(played_ < conquest::gameTime && !isWon(), Error::ConquestOver);
  return conquest::actionPointPrice.at(std::size_t(grade_)) * (conquest::mostActionPoints - int(buyer->points));
}

void RunningConquest::returnPoint(Member& one) {
  one.points = std::min<double>(one.points + 1, conquest::mostActionPoints);
}

void RunningConquest::fillPoints(const std::string& nickname) { member(nickname).points = conquest::mostActionPoints; }

// ---- Clock

void RunningConquest::advanceTime(double seconds) {
  while (seconds > 0 && !isOver()) {
    const double step = std::min(seconds, 1.0);
    seconds -= step;
    const int second = int(played_);
    played_ += step;
    changes_ += played_ >= conquest::gameTime && played_ - step < conquest::gameTime;  // the party's result counts now
    const auto players =
        std::size_t(std::ranges::count_if(members_, [this](const Member& one) { return !isRival(one.nickname); }));
    if (played_ < conquest::gameTime && players > 0) enrage(conquest::furyOfAMinute.at(players - 1) * step / 60);
    for (Member& one : members_) {
      const int before = int(one.points);
      one.points = std::min<double>(one.points + growth(step), conquest::mostActionPoints);
      changes_ += int(one.points) != before;
      if (isRival(one.nickname) && !isWon() && played_ >= one.until) lead(one);
    }
    if (int(played_) != second && !isOver()) payStars();
  }
  if (!isOver()) return;
  // Counts what is known of battles that were never reported; the damage first, because all shares depend on it.
  for (const Member& one : members_)
    if (bossAt(one.stage)) damageBoss(one, false);
  for (const Member& one : members_) endUnreported(one.nickname);
}

// ---- Rivals

// Takes the rivals off a stage when a player begins a battle there, except at the throne. They look for another stage.
void RunningConquest::makeWay(int stage) {
  if (stage == conquest::throne) return;
  for (Member& one : members_) {
    if (!isRival(one.nickname) || one.stage != stage) continue;
    takeBack(one.nickname);
    one.until = played_;
  }
}

void RunningConquest::lead(Member& rival) {
  if (rival.stage != 0) return fightFor(rival);
  if (played_ >= conquest::gameTime || rival.points < 1) return;
  const int stage = rivals().choose(crowds(), helpLeft(rival) > 0);
  if (stage == 0) return;
  begin(rival.nickname, stage);
  rival.until = played_ + rivals().lengthOfBattle(stage);
}

double RunningConquest::helpLeft(const Member& rival) const {
  double own = 0, all = 0;
  for (const auto& [who, done] : deedsAt(conquest::throne)) {
    own += who == rival.nickname ? done : 0;
    all += isRival(who) ? done : 0;
  }
  return ConquestRivals::helpLeft(own, all);
}

void RunningConquest::fightFor(Member& rival) {
  const int id = rival.stage;
  const auto [isWon, progress, damage] = rivals().fight(id, leftOf(id), helpLeft(rival));
  Outcome outcome;
  if (const BossFight* const boss = bossAt(id)) {
    setDamage(rival.nickname, {int(boss->whole().front() * damage)});
    outcome = countAtBoss(rival, isWon);
  } else {
    outcome = countAtStage(rival, isWon, progress, double(progress) / map_.rowOf(id).goal());
    outcome.hasDoneMission = isWon && map_.rowOf(id).hasMission();
  }
  finish(rival, outcome);
  rival.until = played_ + rivals().rest();
  if (onRivalsBattle) onRivalsBattle(rival.nickname, rival.last);
}

// ---- Messages to the party

ConquestGameData RunningConquest::describe() const {
  ConquestGameData told{.time = float(std::max(0.0, conquest::gameTime - played_)),
                        .fury = int(fury_),
                        .stages = map_.stages(),
                        .members = {members_.begin(), members_.end()},
                        .records = records_};
  std::map<int, ConquestRivals::Crowd> crowds = this->crowds();
  for (ConquestMap::Stage& stage : told.stages) {
    stage.play_count = crowds[stage.id].all();
    const auto giver = std::ranges::find(members_, map_.markedBy(stage.id), &Member::nickname);
    if (giver != members_.end()) stage.signal_number = 1 + int(giver - members_.begin());
  }
  for (std::size_t i = 0; i < members_.size(); ++i) {
    ConquestGameData::Member& member = told.members[i];
    const double points = members_[i].points, growing = points - std::floor(points);
    member.action_point = int(points);
    if (points < conquest::mostActionPoints)
      member.next_point = int(std::ceil((1 - growing) * conquest::actionPointTime));
  }
  return told;
}
