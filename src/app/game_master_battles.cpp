// Starts battles: their prices, the question whether to pay, and the requests.
#include "app/game_master.h"
#include "core/base/capped_sum.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/popup_message.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "modes/start_requests.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "rules/battles.h"
#include "rules/conquest.h"

using namespace engine;

// ---- Questions

void GameMaster::BattleStart(LineupManager::KIND lineup_kind) {
  switch (lineup_kind) {
    case LineupManager::FRIENDLY: return SceneToFriendlyWithQuestion();
    case LineupManager::WORLD: return SceneToWorldWithQuestion();
    case LineupManager::LEAGUE: return SceneToLeagueWithQuestion();
    case LineupManager::DEFENCE: return SceneToDefenceWithQuestion();
    case LineupManager::SUMMON: return SceneToSummonWithQuestion();
    case LineupManager::CONQUEST: return ConquestGameManager::Instance()->AskForBattle();
    default: return;
  }
}

void GameMaster::SceneToWorldWithQuestion() {
  SceneToBattle("", STAGE, LineupManager::WORLD, &GameMaster::SceneToWorld);
}
void GameMaster::SceneToLeagueWithQuestion() {
  SceneToBattle("LEAGUE_START_QUESTION_DESC", LEAGUE, LineupManager::LEAGUE, &GameMaster::SceneToLeague);
}
void GameMaster::SceneToDefenceWithQuestion() {
  SceneToBattle("DEFENCE_START_QUESTION_DESC", WARISLAND_DEFENCE, LineupManager::DEFENCE, &GameMaster::SceneToDefence);
}
void GameMaster::SceneToSummonWithQuestion() {
  SceneToBattle("SUMMON_START_QUESTION_DESC", WARISLAND_SUMMON, LineupManager::SUMMON, &GameMaster::SceneToSummon);
}
void GameMaster::SceneToFriendlyWithQuestion() {
  SceneToBattle("", FRIENDLY, LineupManager::FRIENDLY, &GameMaster::SceneToFriendly);
}

// A single free battle starts without a question.
void GameMaster::SceneToBattle(const std::string& msgKey, SceneType scene, LineupManager::KIND kind,
                               void (GameMaster::*begin)(bool)) {
  const auto yes = [this, begin] { (this->*begin)(true); };
  const int tryCount = retry[kind] + 1, cost = GetBattleCost(scene, tryCount);
  const std::string run = format(Lang::MSG("PLAY_AUTO_BATTLE"), tryCount);
  if (cost > 0)
    PopupMessage::RESOURCE_GOLD(cost, {}, tryCount > 1 ? run : format(Lang::MSG(msgKey), written(cost)), "", true, yes);
  else if (tryCount > 1)
    PopupMessage::QUESTION({}, "", run, "", true, yes);
  else
    yes();
}

// ---- Prices

int GameMaster::GetBattleCost(SceneType scene, int tryCount) const {
  if (UserData::Instance()->ValidSuperPassTime()) return 0;
  const UserRecord& record = *UserRecord::Instance();
  switch (scene) {
    case LEAGUE: return GetCost(leaguePrice, record.LeagueTry, tryCount);
    case WARISLAND_SUMMON:
      return GetCost(capped(std::int64_t(summonPrice) * record.SummonRank), record.SummonTry, tryCount);
    case WARISLAND_DEFENCE: return capped(std::int64_t(tryCount) * defencePrice * DefenceManager::nextStartRound());
    case CONQUEST: return conquest::priceByGrade.at(std::size_t(ConquestPartyManager::Instance()->rank));
    default: return 0;
  }
}

int GameMaster::GetCost(int value, int tryCount, int count) {
  std::int64_t tries = 0;
  for (int i = 0; i < count; ++i) tries += tryCount + i;
  return capped(std::int64_t(value) * capped(tries));
}

int GameMaster::GetSummonHPRate(int curHP, int totHP) { return bossShareLeft(curHP, totHP); }

int GameMaster::GetSummonHPRate() const {
  const UserRecord& record = *UserRecord::Instance();
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(record.SummonID);
  return boss ? GetSummonHPRate(record.GetSummonCoreHP(), int(boss->GetSuperMonsterHP(record.SummonRank))) : 0;
}

// ---- Requests. Their callbacks look up the GameMaster again, as a soft restart replaces it.

void GameMaster::SceneToWorld(bool isStart) {
  countRun(isStart, LineupManager::WORLD);
  isAutoPlaying = retry[LineupManager::WORLD] > 0;
  StageStart::Request(SelectedStageID, [](const StageStart& reply) { Instance()->Started(reply); });
}

void GameMaster::SceneToLeague(bool isStart) {
  countRun(isStart, LineupManager::LEAGUE);
  LeagueStart::Request(GetAutoCount(isStart, LineupManager::LEAGUE),
                       [](const LeagueStart& reply) { Instance()->Started(reply); });
}

void GameMaster::SceneToDefence(bool isStart) {
  countRun(isStart, LineupManager::DEFENCE);
  DefenceStart::Request(UserRecord::Instance()->TotalDefenceRound, GetAutoCount(isStart, LineupManager::DEFENCE),
                        [](const DefenceStart& reply) { Instance()->Started(reply); });
}

void GameMaster::SceneToSummon(bool isStart) {
  countRun(isStart, LineupManager::SUMMON);
  SummonStart::Request(UserRecord::Instance()->SummonID, GetAutoCount(isStart, LineupManager::SUMMON),
                       [](const SummonStart& reply) { Instance()->Started(reply); });
}

void GameMaster::SceneToFriendly(bool isStart) {
  countRun(isStart, LineupManager::FRIENDLY);
  FriendlyStart::Request(friendlyEnemyName, [](const FriendlyStart& reply) { Instance()->Started(reply); });
}

void GameMaster::countRun(bool isStart, LineupManager::KIND kind) {
  isAutoPlaying = !isStart || retry[kind] > 0;
  if (isStart) lastRetryCount[kind] = retry[kind];
}

void GameMaster::NextStage() {
  if (!UserData::Instance()->IsCompletedStage(SelectedStageID)) SceneToWorld(false);
}
