// Requests of the world map: stages, their challenges, and the weekly missions.
#include "modes/campaign/world/world_requests.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/number.h"
#include "modes/start_requests.h"
#include "rules/errors.h"
#include "rules/missions.h"
#include "server/account.h"
#include "server/battles.h"
#include "server/calendar.h"
#include "server/contains.h"
#include "server/requests.h"

using Call = GameServer::Call;

namespace {

constexpr int withoutALoss = 1;  // the only BattleConcept that missions ask for: to win without losing a hero

std::string rankingOf(int stage) { return "challenge " + std::to_string(stage); }

const StageDataScript& stageOf(const Call& call) { return call.game.tables.stages.named(call.number("stage_id")); }

void start(const Call& call, StageStart& reply) {
  Account& account = call.account();
  const GameTables& tables = call.game.tables;
  reply.stage_id = tables.stages.named(call.bin<StageStart::BinParameters>().stage_id).ID;
  require(reply.stage_id == tables.stages.front().ID || account.hasCleared(tables, reply.stage_id - 1), Error::Locked);
  reply.stage_now = account.stage(reply.stage_id).stage_now;
  reply.seed = startBattle(call, {.kind = lineup::WORLD, .stage = reply.stage_id, .progress = reply.stage_now});
}

// Records a victory. Returns whether it is the first that completes the stage, or the first at this level of its
// challenge.
bool advance(StageInfo& info, const StageDataScript& stage, int challenge) {
  if (challenge == 0) return !stage.isComplete(info.stage_now) && stage.isComplete(++info.stage_now);
  info.s_f.resize(StageDataScript::CHALLENGE_MAX);
  return std::exchange(info.s_f[std::size_t(challenge - 1)], 1) == 0;
}

// Counts the fallen monsters of this kind. Its stronger variants in later stages count, too: they share its prefab.
int fallenLike(int monster, const BattleReport& report, const GameTables& tables) {
  const StageUnitScript* const wanted = tables.units.find(monster);
  int count = 0;
  for (const auto& [id, fallen] : report.fallen)
    if (const StageUnitScript* const unit = tables.units.find(id); unit && wanted && unit->prefab == wanted->prefab)
      count += fallen;
  return count;
}

int contribution(const Call& call, const WorldMissionScript& mission, const BattleReport& report, bool won) {
  const int value = engine::parseInt(mission.type_value).value_or(-1);
  const auto wonWith = [&](auto StageUnitScript::* trait) {
    return won && std::ranges::any_of(call.account().team(lineup::WORLD), [&](const HeroInfo& hero) {
             const StageUnitScript* const unit = call.game.tables.units.find(hero.id);
             return unit && int(unit->*trait) == value;
           });
  };
  switch (mission.type) {
    case WorldMissionScript::HeroLineupFeature: return wonWith(&StageUnitScript::feature);
    case WorldMissionScript::HeroLineupSex: return wonWith(&StageUnitScript::sex);
    case WorldMissionScript::HeroLineupRace: return wonWith(&StageUnitScript::race);
    case WorldMissionScript::HeroLineupPattern: return wonWith(&StageUnitScript::pattern_id);
    case WorldMissionScript::UnitKill: return fallenLike(value, report, call.game.tables);
    case WorldMissionScript::BattleConcept: return won && value == withoutALoss && report.deaths == 0;
  }
  return 0;
}

void countMissions(const Call& call, const BattleReport& report, bool won) {
  for (WorldMission& mission : call.account().worldMissions)
    if (const WorldMissionScript* const row = call.game.tables.worldMissions.find(mission.i))
      mission.c = std::min(mission.c + contribution(call, *row, report, won), row->count);
}

void countTotals(RecordInfo& record, const BattleReport& report, bool won, bool isChallenge) {
  ++(isChallenge ? record.TotalWorldChallenge : record.TotalWorld);
  (isChallenge ? record.TotalWorldChallengeWin : record.TotalWorldWin) += won;
  (isChallenge ? record.TotalWorldChallengeKill : record.TotalWorldKill) += report.kills;
  (isChallenge ? record.TotalWorldChallengeDeath : record.TotalWorldDeath) += report.deaths;
  ++record.DailyWorld;
  record.DailyWorldWin += won;
}

void tellTotals(const RecordInfo& record, StageEnd& reply) {
  std::tie(reply.t_w, reply.t_w_w, reply.t_w_k, reply.t_w_d) =
      std::tie(record.TotalWorld, record.TotalWorldWin, record.TotalWorldKill, record.TotalWorldDeath);
  std::tie(reply.t_w_c, reply.t_w_c_w, reply.t_w_c_k, reply.t_w_c_d) =
      std::tie(record.TotalWorldChallenge, record.TotalWorldChallengeWin, record.TotalWorldChallengeKill,
               record.TotalWorldChallengeDeath);
  std::tie(reply.d_w, reply.d_w_w, reply.a_c_c) =
      std::tie(record.DailyWorld, record.DailyWorldWin, record.extraDailyPlays);
}

void end(const Call& call, StageEnd& reply) {
  Account& account = call.account();
  const EndedBattle battle = endBattle(call, lineup::WORLD);
  const StageDataScript& stage = call.game.tables.stages.named(battle.stage);
  const int challenge = stage.challengeAt(battle.progress);
  const bool won = battle.isWon;

  reply.s_f = won && advance(account.stage(stage.ID), stage, challenge);
  countTotals(account.record_info, battle.report, won, challenge > 0);
  countBattle(account, lineup::WORLD, won, stage.ID, challenge);
  countMissions(call, battle.report, won);
  if (won) rewards::earnExperience(account, challenge > 0 ? rewards::Deed::Challenge : rewards::Deed::World);

  const bool wasComplete = stage.isComplete(battle.progress), isFirst = reply.s_f || !wasComplete;
  const bool isFirstVictory = account.record_info.TotalWorldWin == 1;  // drops a mod, because the lessons need one
  Goods goods = rewards::stageBattle(luckOf(call), stage, challenge, won, isFirst, isFirstVictory);
  if (won) goods.AddGold(rewards::supplies(battle.report.supplyBoxes));
  if (reply.s_f) goods.AddBallSuper(rewards::superBallsOfFirstClear(challenge));
  payOut(call, goods, reply);
  reply.r_ball_super = goods.ballSuper;
  reply.r_item_id = firstOf(goods.item);
  reply.r_spray_id = firstOf(goods.spray);
  reply.stage_id = stage.ID;
  // The player may have changed the challenge's level since the battle began.
  reply.stage_now = wasComplete ? battle.progress : account.stage(stage.ID).stage_now;
  const int score = won ? battle.report.score(1 + challenge) : 0;
  reply.c_s_r = enterRanking(call, challenge > 0 ? rankingOf(stage.ID) : "stage " + std::to_string(stage.ID), score);
  tellTotals(account.record_info, reply);
  reply.setMissions(account.worldMissions);
}

void changeChallenge(const Call& call, int by, ChallengeLevel& reply) {
  const StageDataScript& stage = stageOf(call);
  require(call.account().hasCleared(call.game.tables, stage.ID), Error::Locked);
  int& progress = call.account().stage(stage.ID).stage_now;
  const int level = stage.challengeAt(progress) + by;
  require(level >= 0 && level <= StageDataScript::CHALLENGE_MAX, Error::BadRequest);
  reply = {stage.ID, progress += by};
}

void openStageBall(const Call& call, StageReward& reply) {
  Account& account = call.account();
  reply.stage_id = stageOf(call).ID;
  require(contains(mission::giverStages, reply.stage_id), Error::BadRequest);
  require(account.hasCleared(call.game.tables, reply.stage_id), Error::NotReached);
  require(!std::exchange(account.stage(reply.stage_id).stage_reward, true), Error::AlreadyTaken);

  const Goods goods = rewards::stageBall(luckOf(call), account, reply.stage_id);
  account.gain(goods, call.game.tables);
  const std::pair<const char*, int> cards[] = {{"r_hero_id", firstOf(goods.hero)},
                                               {"r_gold", goods.gold},
                                               {"r_chip", goods.chip},
                                               {"r_mod_id", firstOf(goods.mod)}};
  for (const auto& [kind, value] : cards)
    if (value > 0) reply.kind.emplace_back(kind), reply.value.push_back(value);
  handOutWorldMissions(account, call.game.tables);
  reply.setMissions(account.worldMissions);
}

void rewardMission(const Call& call, StageWeeklyMissionReward& reply) {
  Account& account = call.account();
  const int npc = call.number("npc");
  require(npc >= 1 && npc <= int(account.worldMissions.size()), Error::BadRequest);
  WorldMission& mission = account.worldMissions[std::size_t(npc - 1)];
  const WorldMissionScript* const row = call.game.tables.worldMissions.find(mission.i);
  require(row && mission.c >= row->count, Error::NotReached);
  require(!std::exchange(mission.r, true), Error::AlreadyTaken);

  const Goods goods = rewards::worldMission(account);
  account.gain(goods, call.game.tables);
  reply.mission_id = mission.i;
  reply.r_gold = goods.gold;
  reply.r_chip = goods.chip;
}

}  // namespace

void registerWorldRequests(GameServer& game) {
  game.answer<StageStart>(start);
  game.answer<StageEnd>(end);
  game.answer<StageUpgrade>([](const Call& call, StageUpgrade& reply) { changeChallenge(call, 1, reply); });
  game.answer<StageDowngrade>([](const Call& call, StageDowngrade& reply) { changeChallenge(call, -1, reply); });
  game.answer<StageChallengeRank>(
      [](const Call& call, StageChallengeRank& reply) { reply.t_l = topOf(call, rankingOf(stageOf(call).ID)); });
  game.answer<StageReward>(openStageBall);
  game.answer<StageWeeklyMissionReward>(rewardMission);
}
