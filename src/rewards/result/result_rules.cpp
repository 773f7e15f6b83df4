#include "rewards/result/result_rules.h"

#include <algorithm>

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "community/book/book_view.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/player/user_record.h"
#include "data/tables/summon_script.h"
#include "engine/base/format.h"
#include "heroes/hero/hero_book_view.h"
#include "modes/campaign/world/world_stage.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "modes/war_island/defence/defence_manager.h"
#include "rewards/result/result_ui_data.h"
#include "rules/grades.h"

using engine::format;

namespace result_rules {

namespace {

constexpr int minute = 60, hour = 3600;  // seconds
constexpr int roundsPerBookPage = 10;

Header worldHeader(Verdict verdict) {
  const GameMaster& master = *GameMaster::Instance();
  const TableRow<StageDataScript> stage = master.GetSelectedStageData();
  if (!stage) return {verdict, ""};
  const bool isLast = master.IsChallenge || master.SelectedStageNow >= stage->SubStageCount;
  return {verdict, format(Lang::MSG("WORLD_RESULT_TITLE"), stage->Name) + "\n" + master.GetNowPlayWorldProgress(),
          isLast ? "REPEAT_BATTLE" : "NEXT_BATTLE", isLast};
}

std::string summonTitle() {
  const int rank = std::clamp(UserRecord::Instance()->SummonRank, 0, int(summonGrades.size()) - 1);
  return Lang::MSG("SUMMON") + "\n" + format(Lang::MSG("Grade"), std::string(summonGrades[std::size_t(rank)]));
}

std::string defenceTitle() {
  const int seconds = battle::hub()->gameTimeManager->GetRemainTime();
  const std::string round = format(Lang::MSG("DEFENCE_LAST_ROUND"), DefenceManager::Instance()->lastClearRound);
  return titleWithPart(Lang::MSG("DEFENCE"), round) + "\n" + GetDefenceTime(seconds);
}

// Only plain stages can be lost: in the others a boss's wounds and the rounds held count. Nor is it a defeat if the
// party has conquered the stage, or won the conquest, meanwhile.
Header conquestHeader(Verdict verdict) {
  const ConquestGameManager& game = *ConquestGameManager::Instance();
  const TableRow<ConquestScript> stage = ConquestScript::GET(game.SelectStageId);
  const bool isAllOrNothing = !stage || stage->isPlain();
  const bool isDefeat = verdict == Verdict::lost && isAllOrNothing && !game.isDecided();
  return {.verdict = isDefeat || verdict == Verdict::won ? verdict : Verdict::ended,
          .title = Lang::MSG("CONQUEST") + "\n" + (stage ? stage->name : ""),
          .startLabel = "REPEAT_BATTLE",
          .canStart = game.mayFight()};
}

template <class Measure>
std::size_t best(std::span<const Deeds> heroes, Measure Deeds::* measure) {
  return std::size_t(std::ranges::max_element(heroes, {}, measure) - heroes.begin());
}

LineupManager::KIND lineupOf(GameMaster::SceneType kind) {
  switch (kind) {
    case GameMaster::LEAGUE: return LineupManager::LEAGUE;
    case GameMaster::WARISLAND_SUMMON: return LineupManager::SUMMON;
    case GameMaster::WARISLAND_DEFENCE: return LineupManager::DEFENCE;
    case GameMaster::FRIENDLY: return LineupManager::FRIENDLY;
    case GameMaster::CONQUEST: return LineupManager::CONQUEST;
    default: return LineupManager::WORLD;
  }
}

int indexOfSummon(int id) {
  const std::vector<int> all = SummonScript::GET_KEY_ALL();
  const auto found = std::ranges::find(all, id);
  return found == all.end() ? 0 : int(found - all.begin());
}

}  // namespace

Header headerOf(const ResultUIData& record) {
  const Verdict verdict = record.isWin ? Verdict::won : Verdict::lost;
  switch (record.kind) {
    case GameMaster::STAGE: return worldHeader(verdict);
    case GameMaster::LEAGUE: return {verdict, Lang::MSG("LEAGUE") + "\n", "FindOpponent"};
    case GameMaster::WARISLAND_SUMMON: return {verdict, summonTitle()};
    case GameMaster::WARISLAND_DEFENCE: return {record.isWin ? Verdict::won : Verdict::ended, defenceTitle()};
    case GameMaster::FRIENDLY: return {verdict, Lang::MSG("FRIENDLY") + "\n"};
    default: return conquestHeader(verdict);
  }
}

std::string GetDefenceTime(int seconds) {
  std::string time;
  if (seconds >= hour) time += format(Lang::MSG("TIME"), seconds / hour) + " ";
  if (seconds >= minute) time += format(Lang::MSG("TIME_M"), seconds % hour / minute) + " ";
  if (seconds > 0) time += format(Lang::MSG("TIME_S"), seconds % minute);
  return format(Lang::MSG("TOTAL_TIME"), time);
}

std::string deedCaptions() {
  return format("{0}\n{1}\n{2}\n{3}\n{4}", Lang::MSG("GIVE_DAMAGE_VALUE"), Lang::MSG("GET_DAMAGE_VALUE"),
                Lang::MSG("SKILL_USE"), Lang::MSG("ACCURACY_RATE"), Lang::MSG("EVADE_RATE"));
}

std::string deedValues(const Deeds& deeds) {
  return format("{0}\n{1}\n{2}\n{3}%\n{4}%", written(deeds.dealt), written(deeds.taken), written(deeds.skills),
                written(deeds.accuracy, "0.##"), written(deeds.evasion, "0.##"));
}

std::array<Badge, 5> badgesOf(std::span<const Deeds> heroes) {
  return {{{"BEST_EVADE", best(heroes, &Deeds::evasion)},
           {"BEST_ACCURACY", best(heroes, &Deeds::accuracy)},
           {"BEST_SKILL_USE", best(heroes, &Deeds::skills)},
           {"BEST_DEFENCE", best(heroes, &Deeds::taken)},
           {"BEST_ATTACK", best(heroes, &Deeds::dealt)}}};
}

std::string heroPage(const ResultUIData& record, int heroId) {
  return HeroBookView::BuildInitData(heroId, lineupOf(record.kind), false);
}

int challengeReached(int stageId) {
  const TableRow<StageDataScript> stage = StageDataScript::GET(stageId);
  return stage ? WorldStage::challengeLevel(*stage) : 0;
}

std::string bookPage(const ResultUIData& record) {
  using Kind = BookAnalyticsView::Kind;
  const auto lineups = [](Kind kind, int category1 = 0, int category2 = 0) {
    return BookView::BuildInitData(kind, BookAnalyticsView::Category::Lineup, category1, category2);
  };
  const int stage = GameMaster::Instance()->SelectedStageID;
  const UserRecord& player = *UserRecord::Instance();
  switch (record.kind) {
    case GameMaster::STAGE: return lineups(Kind::World, stage - 1, challengeReached(stage));
    case GameMaster::LEAGUE: return lineups(Kind::League, UserRecord::GetLeagueRankToInt(record.league_grade));
    case GameMaster::WARISLAND_SUMMON:
      return lineups(Kind::Summon, indexOfSummon(player.SummonID), player.SummonRank - 1);
    case GameMaster::WARISLAND_DEFENCE:
      return lineups(Kind::Defence, (DefenceManager::Instance()->round - 1) / roundsPerBookPage);
    case GameMaster::FRIENDLY: return lineups(Kind::League);  // friendly battles have no statistics of their own
    case GameMaster::CONQUEST: return lineups(Kind::Conquest);
    default: return lineups(Kind::World);
  }
}

}  // namespace result_rules
