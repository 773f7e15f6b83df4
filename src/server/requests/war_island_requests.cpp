// Requests of the war island: raids, the defence and the fellowships. A raid's boss keeps its damage from one battle to
// the next.
#include "modes/war_island/hub/war_island_requests.h"
#include "core/base/id_list.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "modes/start_requests.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "modes/war_island/hub/fellowship_script.h"
#include "rules/battles.h"
#include "rules/defence.h"
#include "rules/errors.h"
#include "rules/grades.h"
#include "server/account.h"
#include "server/battles.h"
#include "server/calendar.h"
#include "server/requests.h"

using Call = GameServer::Call;

namespace {

constexpr const char *summonRanking = "summon", *defenceRanking = "defence";

void requirePlayLeft(const RecordInfo& record, int playsToday) {
  require(playsToday < islandPlaysADay + record.extraDailyPlays, Error::DailyLimit);
}

// ---- Raids

std::vector<int> hitPointsOf(const RecordInfo& record) {
  return splitIds(record.SummonHP).value_or(std::vector<int>());
}
bool isBossAlive(const RecordInfo& record) { return firstOf(hitPointsOf(record)) > 0; }

void giveUpBoss(RecordInfo& record, const GameTables& tables) {
  record.SummonID = bossOfTheDay(tables, record.SummonID);
  record.SummonHP.clear();
}

void summonBoss(RecordInfo& record, const GameTables& tables, int rank) {
  require(!isBossAlive(record), Error::BadRequest);
  require(rank <= record.SummondRankList[record.SummonID] + 1, Error::Locked);
  std::vector<int> hitPoints;
  for (const int unit : tables.summons.named(record.SummonID).units())
    hitPoints.push_back(int(tables.units.named(unit).GetSuperMonsterHP(rank)));
  record.SummonHP = joinIds(hitPoints);
}

void initSummon(const Call& call, SummonInit& reply) {
  Account& account = call.account();
  RecordInfo& record = account.record_info;
  const int rank = call.number("summon_rank");
  require(rank >= 0 && rank <= highestSummonGrade, Error::BadRequest);
  // A raid on the old boss must not be reported against the new one.
  if (account.battle && account.battle->kind == lineup::SUMMON) account.battle.reset();
  if (rank == 0) {
    giveUpBoss(record, call.game.tables);
  } else {
    summonBoss(record, call.game.tables, rank);
  }
  reply.summon_id = record.SummonID;
  reply.summon_try = record.SummonTry = 0;
  reply.summon_rank = record.SummonRank = rank;
  reply.summon_hp = record.SummonHP;
}

void startSummon(const Call& call, SummonStart& reply) {
  RecordInfo& record = call.account().record_info;
  reply.summon_id = call.bin<SummonStart::BinParameters>().summon_id;
  require(reply.summon_id == record.SummonID && isBossAlive(record), Error::NotFound);
  requirePlayLeft(record, record.DailySummon);
  const int price = summonPrice * record.SummonRank * record.SummonTry++;
  reply.seed = startBattle(call, {.kind = lineup::SUMMON}, price);
}

// Stores the damage that the boss has taken. Returns how many of the parts that fell hold loot.
int wound(Account& account, const SummonScript& boss, const BattleReport& report, bool won) {
  RecordInfo& record = account.record_info;
  const std::vector<int> units = boss.units();
  std::vector<int> before = hitPointsOf(record);
  before.resize(units.size());
  const std::vector<int> left = report.hitPointsLeft(units, before, won);
  int loot = 0;
  for (std::size_t i = 0; i < units.size(); ++i) {
    if (before[i] == 0) continue;
    account.summonDamage += std::min<std::int64_t>(report.damageTo(units[i]), before[i]);
    if (i > 0 && left[i] == 0) loot += boss.partsInfos[i - 1].deathDropRise == SummonPartInfo::PART_DEATH_DROP_RISE::UP;
  }
  record.SummonHP = joinIds(left);
  return loot;
}

void countSummon(Account& account, const BattleReport& report, bool won, SummonEnd& reply) {
  RecordInfo& record = account.record_info;
  reply.t_s = ++record.TotalSummon;
  reply.t_s_w = record.TotalSummonWin += won;
  reply.t_s_k = record.TotalSummonKill += report.kills;
  reply.t_s_d = record.TotalSummonDeath += report.deaths;
  reply.d_s = ++record.DailySummon;
  reply.d_s_w = record.DailySummonWin += won;
  reply.s_f_e = record.FellowshipSummonExp += rewards::fellowshipOfSummon(record.SummonRank, won);
  int& best = record.SummondRankList[record.SummonID];
  reply.t_s_r = best = std::max(best, won ? record.SummonRank : 0);
  reply.w = account.summonWins[joinIds({record.SummonID, record.SummonRank})] += won;
  countBattle(account, lineup::SUMMON, won, record.SummonID, record.SummonRank);
}

// Returns the battle's score. A victory counts all hit points of the boss, even if earlier battles took some; a defeat
// only the damage done. So no defeat scores more than a victory.
int raidScore(BattleReport report, const GameTables& tables, const RecordInfo& record, bool won) {
  std::map<int, std::int64_t> harm;
  for (const int unit : tables.summons.named(record.SummonID).units()) {
    const auto whole = std::int64_t(tables.units.named(unit).GetSuperMonsterHP(record.SummonRank));
    harm[unit] = won ? whole : std::min(report.damage[unit], whole);
  }
  report.damage = harm;
  if (!won) report.heroes.clear();
  return report.score(record.SummonRank);
}

void endSummon(const Call& call, SummonEnd& reply) {
  Account& account = call.account();
  RecordInfo& record = account.record_info;
  const EndedBattle battle = endBattle(call, lineup::SUMMON);
  const BattleReport& report = battle.report;
  const bool won = battle.isWon;
  const int loot = wound(account, call.game.tables.summons.named(record.SummonID), report, won);
  countSummon(account, report, won, reply);
  if (won) rewards::earnExperience(account, rewards::Deed::Summon);

  Goods goods = rewards::summonBattle(luckOf(call), record.SummonID, record.SummonRank, won);
  goods.AddGold(rewards::supplies(report.supplyBoxes));
  goods.gold = std::max(goods.gold, battle.price);  // a battle that is fought to the end pays at least its price
  payOut(call, goods, reply);
  reply.loot_gold = rewards::summonLoot(record.SummonRank, loot);
  account.gain(Goods().AddGold(reply.loot_gold), call.game.tables);
  reply.c_s_r = enterRanking(call, summonRanking, raidScore(report, call.game.tables, record, won));
  if (won) record.SummonTry = 0;  // the next battle meets a new boss
  std::tie(reply.s_id, reply.s_try, reply.s_rank, reply.s_hp) =
      std::tie(record.SummonID, record.SummonTry, record.SummonRank, record.SummonHP);
}

// ---- Defence

int lastRound(const GameTables& tables) { return std::ranges::max(tables.waves, {}, &DefenceWaveScript::round).round; }

// Starts a run, which the client then reports round by round. The server's record decides which round is the first, not
// the request.
void startDefence(const Call& call, DefenceStart& reply) {
  RecordInfo& record = call.account().record_info;
  call.bin<DefenceStart::BinParameters>();
  requirePlayLeft(record, record.DailyDefencePlay);
  const int round = defence::startRound(record.TotalDefenceRound, lastRound(call.game.tables));
  reply.start_round = round;
  reply.seed = startBattle(call, {.kind = lineup::DEFENCE, .progress = round}, defencePrice * round);
  reply.d_d_p = ++record.DailyDefencePlay;
}

void countDefence(Account& account, const EndedBattle& round, bool held, DefenceEnd& reply) {
  RecordInfo& record = account.record_info;
  reply.last_round = held ? round.progress : round.progress - 1;
  reply.t_d = ++record.TotalDefence;
  reply.t_d_r = record.TotalDefenceRound = std::max(record.TotalDefenceRound, reply.last_round);
  reply.t_d_k = record.TotalDefenceKill += round.report.kills;
  reply.t_d_d = record.TotalDefenceDeath += round.report.deaths;
  reply.d_d = ++record.DailyDefence;
  reply.d_d_p = record.DailyDefencePlay;
  reply.d_f_e = record.FellowshipDefenceExp += held ? rewards::fellowshipOfDefenceRound() : 0;
  account.roundsHeld += held;
  const int firstOfTen = (round.progress - 1) / 10 * 10 + 1;
  countBattle(account, lineup::DEFENCE, held, firstOfTen, firstOfTen + 9);
}

void endDefence(const Call& call, DefenceEnd& reply) {
  Account& account = call.account();
  const EndedBattle round = endBattle(call, lineup::DEFENCE);
  const bool held = round.isWon;
  // A lost round doesn't lower the run's score.
  const int score = std::max(round.score, round.report.score(round.progress));
  if (held && round.progress < lastRound(call.game.tables))
    account.battle = {
        .kind = round.kind, .progress = round.progress + 1, .heroes = round.report.heroes, .score = score};
  countDefence(account, round, held, reply);
  if (held) rewards::earnExperience(account, rewards::Deed::Defence);
  Goods goods = held ? rewards::defenceRound(luckOf(call), round.progress) : Goods();
  goods.AddGold(rewards::supplies(round.report.supplyBoxes));
  payOut(call, goods, reply);
  reply.c_s_r = enterRanking(call, defenceRanking, score);
}

void rewardFellowship(const Call& call, FellowshipReward& reply) {
  RecordInfo& record = call.account().record_info;
  const std::pair<int, int*> fellowships[] = {
      {record.FellowshipSummonExp, &record.FellowshipSummonLv},
      {record.FellowshipDefenceExp, &record.FellowshipDefenceLv},
      {record.FellowshipConquestCompetitionExp, &record.FellowshipConquestCompetitionLv}};
  const int kind = call.number("kind");
  require(kind >= 0 && kind < int(std::size(fellowships)), Error::BadRequest);
  const int exp = fellowships[kind].first, level = ++*fellowships[kind].second;
  int needed = 0;
  for (const FellowshipScript& step : call.game.tables.fellowship) needed += step.level <= level ? step.exp : 0;
  require(call.game.tables.fellowship.find(level) && exp >= needed, Error::NotReached);

  const Goods goods = rewards::fellowshipLevel(luckOf(call), level);
  call.account().gain(goods, call.game.tables);
  reply.mod_id = firstOf(goods.mod);
}

}  // namespace

void registerWarIslandRequests(GameServer& game) {
  game.answer<SummonInit>(initSummon);
  game.answer<SummonMain>([](const Call& call, SummonMain& reply) { reply.c_s_r = topOf(call, summonRanking); });
  game.answer<SummonStart>(startSummon);
  game.answer<SummonEnd>(endSummon);
  game.answer<DefenceMain>([](const Call& call, DefenceMain& reply) { reply.c_s_r = topOf(call, defenceRanking); });
  game.answer<DefenceStart>(startDefence);
  game.answer<DefenceEnd>(endDefence);
  game.answer<FellowshipReward>(rewardFellowship);
}
