// Handles the replies that allow a battle: stores the battle's data, deducts the price, fills the loading panel and
// loads the scene.
#include <algorithm>

#include "app/game_master.h"
#include "battle/hud/battle_loading_scene_prefab.h"
#include "core/tables/lang.h"
#include "core/ui/zq_color.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "events/event_record.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "modes/campaign/world/world_stage.h"
#include "modes/start_requests.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_manager.h"
#include "rules/grades.h"
#include "services/firebase_manager.h"

using namespace engine;

namespace {

using Loading = BattleLoadingScenePrefab;

template <class Letters>
std::string bossTitle(const Letters& letters, int rank, const TableRow<StageUnitScript>& boss) {
  const int known = std::clamp(rank, 0, int(letters.size()) - 1);
  return format(Lang::MSG("Grade"), std::string(letters[std::size_t(known)])) + " " + (boss ? boss->name : "");
}

// Remaining hit points of a raid's boss; empty before the first rank.
std::string remaining(int rank, const TableRow<StageUnitScript>& boss) {
  if (rank <= 0 || !boss) return "";
  const int share = GameMaster::Instance()->GetSummonHPRate();
  return share == 0 ? "<color=red>0%</color>" : format("<color=orange>{0}%</color>", share);
}

std::string leftOfBoss(const ConquestGameManager::Stage& state) {
  return format("{0} <color=orange>{1}%</color>", Lang::MSG("Hp"), state.bossShare());
}

std::string conquestLine(const ConquestScript& stage) {
  const ConquestGameManager::Stage state = ConquestGameManager::Instance()->GetSelectStageData();
  const int rank = ConquestPartyManager::Instance()->rank;
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(state.named_id);
  switch (stage.stage_kind) {
    // An ordinary stage has five steps.
    case ConquestScript::NORMAL:
    case ConquestScript::RANDOM:
      return stage.name + "\n" + format(Lang::MSG("CONQUEST_STAGE_SHARE"), state.progress * 20);
    case ConquestScript::BOSS:
    case ConquestScript::HIDDEN: return stage.name + "\n" + leftOfBoss(state);
    case ConquestScript::CONTROL: return Lang::MSG("ROUND") + "\n" + ZQColor::SetColorHtml(ZQColor::YELLOW, "1");
    default: return bossTitle(conquestGrades, rank, boss) + "\n" + leftOfBoss(state);
  }
}

}  // namespace

// ---- Replies. The request has already reported errors to the player.

void GameMaster::Started(const StageStart& reply) {
  if (!reply.IsSucceed()) return;
  const TableRow<StageDataScript> stage = StageDataScript::GET(reply.stage_id);
  if (!stage) return logError("the server opens stage " + std::to_string(reply.stage_id) + ", which isn't there");
  SelectedStageID = reply.stage_id;
  SelectedStageNow = reply.stage_now;
  nowPlayingStage = UserData::Instance()->GetStageNow(SelectedStageID);
  Seed = reply.seed;

  const int level = stage->challengeAt(reply.stage_now);
  IsChallenge = level >= 1;
  if (IsChallenge) {
    SelectedStageNow = level;
    FirebaseManager::Instance()->Analytics->SendWorldChallengePlay(SelectedStageID, level);
  }
  Loading::SetInfo(STAGE, {.firstLine = stage->Name,
                           .secondLine = WorldStage::GetStageProgressHTML(*stage),
                           .environment = IsChallenge ? stage->Env : 0,
                           .enemies = HeroLineupController::GetWorldEnemys(*stage)});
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
                   {.firstLine = Lang::MSG("ROUND"),
                    .secondLine = ZQColor::SetColorHtml(ZQColor::YELLOW, std::to_string(reply.start_round)),
                    .environment = defence.envKind});
  toBattle(WARISLAND_DEFENCE);
}

void GameMaster::Started(const SummonStart& reply) {
  if (!reply.IsSucceed()) return;
  Seed = reply.seed;
  UserData::Instance()->DecGold(GetBattleCost(WARISLAND_SUMMON, 1));
  UserRecord& record = *UserRecord::Instance();
  record.UpdateSummon(record.SummonID, record.SummonTry + 1, record.SummonRank, record.SummonHP);
  SetSummonLoadingSceneInfo();
  toBattle(WARISLAND_SUMMON);
}

void GameMaster::SetSummonLoadingSceneInfo() const {
  const UserRecord& record = *UserRecord::Instance();
  const TableRow<StageUnitScript> boss = StageUnitScript::GET(record.SummonID);
  const TableRow<SummonScript> summon = SummonScript::GET(record.SummonID);
  Loading::SetInfo(WARISLAND_SUMMON, {.firstLine = bossTitle(summonGrades, record.SummonRank, boss),
                                      .secondLine = remaining(record.SummonRank, boss),
                                      .environment = summon ? summon->envKind : 0,
                                      .boss = boss ? boss->prefab : ""});
}

template <class Reply>
void GameMaster::toDuel(SceneType scene, LineupManager::KIND kind, const Reply& reply) {
  Loading::SetInfo(scene,
                   {.left = {reply.user_banner, GetTeamPrefabStrings(LineupManager::Instance()->GetLineup(kind, true))},
                    .right = {reply.enemy_banner, GetTeamPrefabStrings(reply.enemy_hero_info)}});
  toBattle(scene);
}

void GameMaster::toBattle(SceneType scene) {
  LoadScene(scene);
  closePausedTutorial();
  EventRecord::Instance()->UpdateReviewQuestionEnable();
}

GameMaster::Names GameMaster::GetTeamPrefabStrings(const Heroes& heroes) {
  Names faces;
  for (const SharedRef<HeroData>& hero : heroes) faces.push_back(hero ? hero->GetFace() : "");
  return faces;
}

GameMaster::Names GameMaster::GetTeamPrefabStrings(const std::vector<HeroInfo>& heroes) {
  Names faces;
  for (const HeroInfo& hero : heroes) faces.push_back(HeroData(hero, false).GetFace());
  return faces;
}

// ---- Conquest. Called when the server has granted the battle.

void GameMaster::SceneToConquest() {
  const TableRow<ConquestScript> stage = ConquestScript::GET(ConquestGameManager::Instance()->SelectStageId);
  if (!stage || stage->stage_kind == ConquestScript::None) return;
  isAutoPlaying = false;  // a run of repeated battles may have set it
  if (stage->stage_kind == ConquestScript::CONTROL) DefenceManager::Instance()->SetStartRound(1);
  Loading::SetInfo(CONQUEST, {.secondLine = conquestLine(*stage)});
  EventRecord::Instance()->UpdateReviewQuestionEnable();
  LoadScene(CONQUEST);
}
