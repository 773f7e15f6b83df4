#include "battle/hud/battle_loading_scene_prefab.h"
#include "core/game_master.h"
#include "core/ignore_clicks.h"
#include "core/lang.h"
#include "core/popup_message.h"
#include "core/zq_color.h"
#include "data/hero_data.h"
#include "data/stage_unit_script.h"
#include "data/user_data.h"
#include "data/user_record.h"
#include "engine/base/format.h"
#include "heroes/hero_lineup_controller.h"
#include "modes/campaign/world_stage.h"
#include "modes/war_island/conquest_game_manager.h"
#include "modes/war_island/conquest_party_manager.h"
#include "modes/war_island/conquest_script.h"
#include "modes/war_island/defence_manager.h"
#include "modes/war_island/rank_letters.h"
#include "modes/war_island/summon_script.h"
#include "net/firebase_manager.h"
#include "net/start_requests.h"
#include "shop/event_record.h"

using namespace engine;

namespace {

// Gold for the first battle; later ones of the day cost more.
constexpr int LEAGUE_PRICE = 200;
constexpr int SUMMON_PRICE = 300;
constexpr int DEFENCE_PRICE = 200;  // for each round that the player begins with
constexpr std::array CONQUEST_PRICE{2000, 4000, 6000, 8000, 10000, 15000};  // by the party's rank

using Loading = BattleLoadingScenePrefab;

std::string bossTitle(const char* rank, const TableRow<StageUnitScript>& boss) {
  return std::string(rank) + " " + Lang::MSG("HERO_RANK") + " " + (boss ? boss->name : "");
}

// What is left of a summon boss; nothing is said before the first rank.
std::string remaining(int rank, const TableRow<StageUnitScript>& boss) {
  if (rank <= 0 || !boss) return "";
  const int now = UserRecord::Instance()->GetSummonCoreHP(), total = int(boss->GetSuperMonsterHP(rank));
  if (now == 0) return "<color=red>0%</color>";
  return format("<color=orange>{0:#,##0}%</color>", GameMaster::GetSummonHPRate(now, total));
}

std::string conquestLine(const ConquestScript& stage) {
  const ConquestGameManager::Stage state = ConquestGameManager::Instance()->GetSelectStageData();
  const int rank = ConquestPartyManager::Instance()->rank;
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(state.named_id);
  switch (stage.stage_kind) {
    // Five steps lead through an ordinary stage; a boss loses percent by percent.
    case ConquestScript::NORMAL:
    case ConquestScript::RANDOM: return format("{0}\n{1}%", stage.name, state.progress * 20);
    case ConquestScript::BOSS:
    case ConquestScript::HIDDEN: return format("{0}\n{1}%", stage.name, state.progress);
    case ConquestScript::CONTROL: return Lang::MSG("ROUND") + "\n" + ZQColor::SetColorHtml(ZQColor::YELLOW, "1");
    default: return bossTitle(SubViewConquest::RANK_STR.at(std::size_t(rank)), boss) + "\n" + remaining(rank, boss);
  }
}

}  // namespace

// Confirmation.

void GameMaster::BattleStart(LineupManager::KIND lineup_kind) {
  switch (lineup_kind) {
    case LineupManager::FRIENDLY: return SceneToFriendlyWithQuestion();
    case LineupManager::WORLD: return SceneToWorldWithQuestion();
    case LineupManager::LEAGUE: return SceneToLeagueWithQuestion();
    case LineupManager::DEFENCE: return SceneToDefenceWithQuestion();
    case LineupManager::SUMMON: return SceneToSummonWithQuestion();
    case LineupManager::CONQUEST: return SceneToConquest();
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

// A single battle that costs nothing needs no question.
void GameMaster::SceneToBattle(const std::string& msgKey, SceneType scene, LineupManager::KIND kind,
                               void (GameMaster::*begin)(bool)) {
  const auto yes = [this, begin] { (this->*begin)(true); };
  const int tryCount = retry[kind] + 1, cost = GetBattleCost(scene, tryCount);
  const std::string run = format(Lang::MSG("PLAY_AUTO_BATTLE"), tryCount);
  if (cost > 0)
    PopupMessage::RESOURCE_GOLD(cost, {}, tryCount > 1 ? run : format(Lang::MSG(msgKey), cost), "", true, yes);
  else if (tryCount > 1)
    PopupMessage::QUESTION({}, "", run, "", true, yes);
  else
    yes();
}

// Prices.

int GameMaster::GetBattleCost(SceneType scene, int tryCount) const {
  if (UserData::Instance()->ValidSuperPassTime()) return 0;
  const UserRecord& record = *UserRecord::Instance();
  switch (scene) {
    case LEAGUE: return GetCost(LEAGUE_PRICE, record.LeagueTry, tryCount);
    case WARISLAND_SUMMON: return GetCost(SUMMON_PRICE * record.SummonRank, record.SummonTry, tryCount);
    case WARISLAND_DEFENCE:
      return tryCount * DEFENCE_PRICE * DefenceManager::calculationStartRound(record.TotalDefenceRound);
    case CONQUEST: return CONQUEST_PRICE.at(std::size_t(ConquestPartyManager::Instance()->rank));
    default: return 0;
  }
}

int GameMaster::GetCost(int value, int tryCount, int count) {
  int tries = 0;
  for (int i = 0; i < count; ++i) tries += tryCount + i;
  return value * tries;
}

int GameMaster::GetSummonHPRate(int curHP, int totHP) {
  return curHP < 1 ? 0 : std::max(1, int(float(curHP) / float(totHP) * 100));
}

int GameMaster::GetSummonHPRate() const {
  const UserRecord& record = *UserRecord::Instance();
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(record.SummonID);
  return boss ? GetSummonHPRate(record.GetSummonCoreHP(), int(boss->GetSuperMonsterHP(record.SummonRank))) : 0;
}

// The request. Its reply finds the scene master of its own time.

void GameMaster::SceneToWorld(bool isStart) {
  countRun(isStart, LineupManager::WORLD);
  isAutoPlaying = retry[LineupManager::WORLD] > 0;
  IgnoreClicks::ON(2);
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

// The reply. One with an error changes nothing; whoever sent the request has told the player.

void GameMaster::Started(const StageStart& reply) {
  if (!reply.IsSucceed()) return;
  SelectedStageID = reply.stage_id;
  SelectedStageNow = reply.stage_now;
  nowPlayingStage = UserData::Instance()->GetStageNow(SelectedStageID);
  Seed = reply.seed;

  const TableRow<StageDataScript> stage = GetSelectedStageData();
  const int level = reply.stage_now - stage->SubStageCount - 1;
  IsChallenge = level >= 1;
  if (IsChallenge) {
    SelectedStageNow = level;
    FirebaseManager::Instance()->Analytics->SendWorldChallengePlay(SelectedStageID, level);
  }
  Loading::SetInfo(STAGE, {stage->Name, WorldStage::GetStageProgressHTML(*stage), IsChallenge ? stage->Env : 0,
                           HeroLineupController::GetWorldEnemys(*stage)});
  toBattle(STAGE);
}

void GameMaster::Started(const LeagueStart& reply) {
  if (!reply.IsSucceed()) return;
  Seed = reply.seed;
  enemyLeagueGrade = UserRecord::LEAGUE_GRADE_TO_INT(reply.enemy_wp);
  UserData::Instance()->DecGold(GetBattleCost(LEAGUE, 1));
  UserRecord& record = *UserRecord::Instance();
  record.UpdateLeague(record.LeagueRank, record.LeagueWP, record.LeagueTry + 1, record.LeagueBox);
  toDuel(LEAGUE, LineupManager::LEAGUE, reply);
}

void GameMaster::Started(const FriendlyStart& reply) {
  if (!reply.IsSucceed()) return;
  Seed = reply.seed;
  toDuel(FRIENDLY, LineupManager::FRIENDLY, reply);
}

void GameMaster::Started(const DefenceStart& reply) {
  if (!reply.IsSucceed()) return;
  Seed = reply.seed;
  UserData::Instance()->DecGold(GetBattleCost(WARISLAND_DEFENCE, 1));
  DefenceManager& defence = *DefenceManager::Instance();
  defence.SetStartRound(reply.start_round);
  Loading::SetInfo(WARISLAND_DEFENCE,
                   {ZQColor::SetColorHtml(ZQColor::YELLOW, std::to_string(reply.start_round)), defence.envKind});
  toBattle(WARISLAND_DEFENCE, View::WarIsland);
}

void GameMaster::Started(const SummonStart& reply) {
  if (!reply.IsSucceed()) return;
  Seed = reply.seed;
  UserData::Instance()->DecGold(GetBattleCost(WARISLAND_SUMMON, 1));
  UserRecord& record = *UserRecord::Instance();
  record.UpdateSummon(record.SummonID, record.SummonTry + 1, record.SummonRank, record.SummonHP);
  SetSummonLoadingSceneInfo();
  toBattle(WARISLAND_SUMMON, View::WarIsland);
}

void GameMaster::SetSummonLoadingSceneInfo() const {
  const UserRecord& record = *UserRecord::Instance();
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(record.SummonID);
  const TableRow<SummonScript> summon = SummonScript::GET(record.SummonID);
  const char* const rank = SubViewSummon::RANK_STR.at(std::size_t(record.SummonRank));
  Loading::SetInfo(WARISLAND_SUMMON, {bossTitle(rank, boss), remaining(record.SummonRank, boss),
                                      summon ? summon->envKind : 0, boss ? boss->prefab : ""});
}

template <class Reply>
void GameMaster::toDuel(SceneType scene, LineupManager::KIND kind, const Reply& reply) {
  Loading::SetInfo(scene, {reply.user_banner, GetTeamPrefabStrings(LineupManager::Instance()->GetLineup(kind, true)),
                           reply.enemy_banner, GetTeamPrefabStrings(reply.enemy_hero_info)});
  toBattle(scene);
}

void GameMaster::toBattle(SceneType scene, View view) {
  LoadScene(scene, view);
  closePausedTutorial();
  EventRecord::Instance()->UpdateReviewQuestionEnable();
}

GameMaster::Names GameMaster::GetTeamPrefabStrings(const Heroes& heroes) {
  Names faces;
  for (const std::shared_ptr<HeroData>& hero : heroes) faces.push_back(hero ? hero->GetFace() : "");
  return faces;
}

GameMaster::Names GameMaster::GetTeamPrefabStrings(const std::vector<HeroInfo>& heroes) {
  Names faces;
  for (const HeroInfo& hero : heroes) faces.push_back(HeroData(hero, false).GetFace());
  return faces;
}

// Conquests: the party has agreed on the battle already, and nobody needs to be asked.

void GameMaster::SceneToConquest() {
  const TableRow<ConquestScript> stage = ConquestScript::GET(ConquestGameManager::Instance()->SelectStageId);
  if (!stage || stage->stage_kind == ConquestScript::None) return;
  if (stage->stage_kind == ConquestScript::CONTROL) DefenceManager::Instance()->SetStartRound(1);
  Loading::SetInfo(CONQUEST, {"", "", conquestLine(*stage)});
  EventRecord::Instance()->UpdateReviewQuestionEnable();
  LoadScene(CONQUEST);
}
