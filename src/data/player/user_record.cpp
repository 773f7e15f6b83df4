#include "data/player/user_record.h"

#include <algorithm>
#include <charconv>
#include <tuple>

#include "core/assets/resources.h"
#include "data/player/feats.h"
#include "data/player/user_data.h"
#include "tutorial/click_school_script.h"

using namespace engine;

REGISTER(UserRecord)

namespace {

Ref<Sprite> gradePicture(const char* size, int winning_point) {
  const char small = char(UserRecord::LEAGUE_GRADE(winning_point)[0] - 'A' + 'a');
  return Resources::Load<Sprite>(std::string("league/league_") + size + "_" + small);
}

}  // namespace

void UserRecord::Init(const RecordInfo& record_info, const ExpInfo& exp_info, const std::vector<int>& research_list,
                      const FellowshipInfo&, const std::vector<int>& school_list, const SchoolInfo& school_info) {
  static_cast<RecordInfo&>(*this) = record_info;
  static_cast<SchoolInfo&>(*this) = school_info;
  SetExpAll(exp_info);
  SetDailyDefenceMax(extraDailyPlays);
  SetDailySummonMax(extraDailyPlays);
  researchList = {research_list.begin(), research_list.end()};
  schoolCompleteIDs = {school_list.begin(), school_list.end()};
  missionID = {};
  missionComplete = {};
  SetWorldMission({});
}

std::string UserRecord::LEAGUE_GRADE(int winning_point) {
  return leagueGrades[std::size_t(LEAGUE_GRADE_TO_INT(winning_point))];
}
Ref<Sprite> UserRecord::LEAGUE_GRADE_XS(int winning_point) { return gradePicture("main", winning_point); }
Ref<Sprite> UserRecord::LEAGUE_GRADE_XL(int winning_point) { return gradePicture("grade", winning_point); }
int UserRecord::GetLeagueRankToInt(std::string_view rank) { return placeOf(leagueGrades, rank, -1); }

void UserRecord::UpdateResearchClearLeague() {
  TotalLeagueRank = std::max(TotalLeagueRank, LEAGUE_GRADE_TO_INT(LeagueWP));
}

void UserRecord::UpdateLeague(int league_rank, int league_wp, int league_try, int league_box) {
  std::tie(LeagueRank, LeagueWP, LeagueTry, LeagueBox) = std::tuple(league_rank, league_wp, league_try, league_box);
}

bool UserRecord::IsClearSummonRank(int id, std::string_view rank) const {
  return IsClearSummonRank(id, placeOf(summonGrades, rank, 0));
}

bool UserRecord::IsClearSummonRank(int id, int rank) const {
  const auto best = SummondRankList.find(id);
  return best != SummondRankList.end() && best->second >= rank;
}

bool UserRecord::IsClearConquestRank(std::string_view rank) const {
  return TotalConquestRank >= placeOf(conquestGrades, rank, 0);
}

void UserRecord::UpdateSummon(int summon_id, int summon_try, int summon_rank, const std::string& summon_hp) {
  std::tie(SummonID, SummonTry, SummonRank, SummonHP) = std::tie(summon_id, summon_try, summon_rank, summon_hp);
}

int UserRecord::GetSummonCoreHP() const {
  int core = 0;
  std::from_chars(SummonHP.data(), SummonHP.data() + SummonHP.size(), core);
  return core;
}

void UserRecord::SetTotalWorld(int t_w, int t_w_w, int t_w_k, int t_w_d) {
  std::tie(TotalWorld, TotalWorldWin, TotalWorldKill, TotalWorldDeath) = std::tuple(t_w, t_w_w, t_w_k, t_w_d);
}
void UserRecord::SetTotalWorldChallenge(int t_w_c, int t_w_c_w, int t_w_c_k, int t_w_c_d) {
  std::tie(TotalWorldChallenge, TotalWorldChallengeWin, TotalWorldChallengeKill, TotalWorldChallengeDeath) =
      std::tuple(t_w_c, t_w_c_w, t_w_c_k, t_w_c_d);
}
void UserRecord::SetTotalLeague(int t_l, int t_l_w, int t_l_k, int t_l_d) {
  std::tie(TotalLeague, TotalLeagueWin, TotalLeagueKill, TotalLeagueDeath) = std::tuple(t_l, t_l_w, t_l_k, t_l_d);
}
void UserRecord::SetTotalDefence(int t_d, int t_d_r, int t_d_k, int t_d_d) {
  std::tie(TotalDefence, TotalDefenceRound, TotalDefenceKill, TotalDefenceDeath) = std::tuple(t_d, t_d_r, t_d_k, t_d_d);
}
void UserRecord::SetTotalSummon(int t_s, int t_s_w, int t_s_k, int t_s_d) {
  std::tie(TotalSummon, TotalSummonWin, TotalSummonKill, TotalSummonDeath) = std::tuple(t_s, t_s_w, t_s_k, t_s_d);
}
void UserRecord::SetTotalConquest(int t_q, int t_q_w, int t_q_k, int t_q_d) {
  std::tie(TotalConquest, TotalConquestWin, TotalConquestKill, TotalConquestDeath) =
      std::tuple(t_q, t_q_w, t_q_k, t_q_d);
}
void UserRecord::SetTotalCompetition(int t_p, int t_p_w, int t_p_k, int t_p_d) {
  std::tie(TotalCompetition, TotalCompetitionWin, TotalCompetitionKill, TotalCompetitionDeath) =
      std::tuple(t_p, t_p_w, t_p_k, t_p_d);
}

void UserRecord::SetDailyWorld(int d_w, int d_w_w) { std::tie(DailyWorld, DailyWorldWin) = std::tuple(d_w, d_w_w); }
void UserRecord::SetDailyLeague(int d_l, int d_l_w) { std::tie(DailyLeague, DailyLeagueWin) = std::tuple(d_l, d_l_w); }
void UserRecord::SetDailySummon(int d_s, int d_s_w) { std::tie(DailySummon, DailySummonWin) = std::tuple(d_s, d_s_w); }
void UserRecord::SetDailyFellowshipInfo(int s_w, int d) {
  std::tie(DailySummon, DailyDefencePlay) = std::tuple(s_w, d);
}
void UserRecord::UpdateAttendance(int count, bool reward) {
  std::tie(AttendanceCount, AttendanceReward) = std::tuple(count, reward);
}
void UserRecord::UpdateFellowshipDefenceExp(int ddp, int exp) {
  std::tie(DailyDefencePlay, FellowshipDefenceExp) = std::tuple(ddp, exp);
}

void UserRecord::UpdateExp(int world, int challenge, int league, int summon, int defence, int mission) {
  ExpWorldWin += world;
  ExpChallengeWin += challenge;
  ExpLeagueWin += league;
  ExpSummonWin += summon;
  ExpDefenceWin += defence;
  ExpMission += mission;
}

void UserRecord::UpdateOpenCount(int ball, int ballSuper, int leagueBox, int supplyBreak) {
  BallOpen += ball;
  BallSuperOpen += ballSuper;
  LeagueBoxOpen += leagueBox;
  SupplyBreak += supplyBreak;
}

void UserRecord::UpdateCombineCount(int hero, int item, int mod) {
  HeroCombineCount += hero;
  ItemCombineCount += item;
  ModCombineCount += mod;
}

void UserRecord::UpdateSplitCount(int normalItem, int rareItem, int normalMod, int rareMod, int legendaryMod,
                                  int normalSpray, int rareSpray) {
  NormalItemSplitCount += normalItem;
  RareItemSplitCount += rareItem;
  NormalModSplitCount += normalMod;
  RareModSplitCount += rareMod;
  LegendaryModSplitCount += legendaryMod;
  NormalSpraySplitCount += normalSpray;
  RareSpraySplitCount += rareSpray;
}

void UserRecord::UpdateResearchCount(int item, int mod) {
  ItemResearchCount += item;
  ModResearchCount += mod;
}

void UserRecord::UpdateExplorationCount(Unit::RACE race) {
  ++TotalExplorationCount;
  HistoryExplorationCount += race == Unit::RACE::HISTORY;
  MythologyExplorationCount += race == Unit::RACE::MYTHOLOGY;
  LiteratureExplorationCount += race == Unit::RACE::LITERATURE;
}

void UserRecord::UpdateGetHeroID(int id) {
  if (!IsGetHero(id)) HeroCollection.push_back(id);
}
bool UserRecord::IsGetHero(int id) const { return std::ranges::count(HeroCollection, id) > 0; }

void UserRecord::UpdateMission(int l_id_1, int l_id_2, int l_id_3, int l_id_4, int c_1, int c_2, int c_3, int c_4) {
  missionID = {l_id_1, l_id_2, l_id_3, l_id_4};
  missionComplete = {c_1 > 0, c_2 > 0, c_3 > 0, c_4 > 0};
  if (UpdateMissionAction) UpdateMissionAction();
}

TableRow<MissionScript> UserRecord::GetMission(int index) const {
  return MissionScript::GET(missionID.at(std::size_t(index)));
}

int UserRecord::GetMissionValue(int index) const {
  const TableRow<MissionScript> mission = GetMission(index);
  return mission ? mission->progress(feats()).reached : -1;
}

bool UserRecord::IsMissionReward(int index) const {
  const TableRow<MissionScript> mission = GetMission(index);
  return mission && mission->progress(feats()).isReached();
}

void UserRecord::SetWorldMission(const std::vector<WorldMission>& missions) {
  WorldMissionList = missions;
  WorldMissionList.resize(6);
}

void UserRecord::UpdateWorldMission(const WorldMission& mission) {
  const auto kept = std::ranges::find(WorldMissionList, mission.i, &WorldMission::i);
  if (kept != WorldMissionList.end()) *kept = mission;
}

void UserRecord::UpdateWorldMissionReward(int id) {
  const auto kept = std::ranges::find(WorldMissionList, id, &WorldMission::i);
  if (kept != WorldMissionList.end()) kept->r = true;
}

WorldMissionScript::Npc UserRecord::GetCompleteWorldMissionNPC(int index, int count) const {
  const WorldMission& mission = GetWorldMission(index);
  const TableRow<WorldMissionScript> script = WorldMissionScript::GET(mission.i);
  const bool completes = script && count > 0 && mission.c < script->count && count >= script->count;
  return completes ? script->npc : WorldMissionScript::NONE;
}

bool UserRecord::IsAllClickSchoolSortClear(LessonGroup sort) const {
  return std::ranges::all_of(ClickSchoolScript::GET_LIST(sort),
                             [this](const auto& lesson) { return IsAlreadyRewardSchool(lesson->id); });
}

Feats UserRecord::feats() const {
  const UserData& user = *UserData::Instance();
  Feats feats{*this, *this, user.Exp, user.Gold, user.Chip, user.Ball, IsClickSchoolStart()};
  for (const auto& stage : StageDataScript::GET_LIST())
    if (user.IsCompletedStage(stage->ID)) feats.stages.insert(stage->ID);
  for (std::size_t level = 1; level < feats.challenges.size(); ++level)
    feats.challenges[level] = user.GetCompleteChallengeLevelCount(int(level));
  for (const UIDefine::RANK rank : {UIDefine::NONE, UIDefine::RARE, UIDefine::LEGENDARY, UIDefine::SUPER}) {
    feats.mods[rank] = user.GetModRankCount(rank);
    feats.items[rank] = user.GetItemRankGradeCount(rank, 0);
    feats.sprays[rank] = user.GetSprayRankCount(rank);
    feats.skins[rank] = user.GetSkinRankCount(rank);
  }
  for (std::size_t grade = 0; grade < feats.legendaryItems.size(); ++grade)
    feats.legendaryItems[grade] = user.GetItemRankGradeCount(UIDefine::LEGENDARY, int(grade));
  return feats;
}
