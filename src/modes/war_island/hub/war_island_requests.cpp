/*
 * Sends the results of raids and defence rounds, and applies the server's answers to the player's
 * local data. Request fills a record with what the answer will not bring and hands it to Post;
 * Succeed then works with both. The shared helpers book the rewards and raise the notices, while
 * each Succeed stores its own totals, fellowship experience, event counts and leaderboard entries.
 */
#include "modes/war_island/hub/war_island_requests.h"

#include "core/tables/lang.h"
#include "data/player/add_resource_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "events/event_record.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "modes/war_island/defence/defence_manager.h"
#include "services/google_play_manager.h"

using engine::format;
using Place = RecordTypes::Place;

namespace {

// Books what both kinds of battle pay. The place and the detail go with the resources, to tell
// where they came from.
void credit(const BattleRewards& rewards, int supplyBoxes, Place place, const std::string& detail) {
  HttpAgent::INC_PACKET_NUMBER();
  UserData::Instance()->UpdateExp(rewards.user_exp);
  UserRecord::Instance()->UpdateOpenCount(0, 0, 0, supplyBoxes);
  UserData::Instance()->IncResouce(
      place, AddResourceData().AddGold(rewards.r_gold).AddBall(rewards.r_ball).AddMod(rewards.r_mod_id), detail);
}

// Callers pass 0 for the kind of battle that they don't report.
void showNotices(int defence, int defenceRound, int summon, int summonWin) {
  PopupAlarmManager& alarms = *PopupAlarmManager::Instance();
  alarms.PushClickSchool();
  alarms.PushMission(0, 0, 0, 0, defence, defenceRound, summon, summonWin);
  alarms.PushResearch();
  showNotice();
}

// Raises the fellowship. Returns the person's name and the new level, for the history.
std::string raiseFellowship(int kind) {
  UserRecord& record = *UserRecord::Instance();
  const auto told = [](const char* name, int level) { return format("{0},{1}", Lang::MSG(name), level); };
  switch (kind) {
    case FellowshipReward::summon: record.IncFellowshipSummonLv(); return told("KAREN_NAME", record.FellowshipSummonLv);
    case FellowshipReward::defence:
      record.IncFellowshipDefenceLv();
      return told("JOE_NAME", record.FellowshipDefenceLv);
    case FellowshipReward::conquest:
      record.IncFellowshipConquesCompetitiontLv();
      return told("KIM_NAME", record.FellowshipConquestCompetitionLv);
    // An unknown kind raises nothing and gives an empty name with level 0.
    default: return told("", 0);
  }
}

}  // namespace

void SummonInit::Succeed() {
  UserRecord::Instance()->UpdateSummon(summon_id, summon_try, summon_rank, summon_hp);
  UserData::Instance()->UpdateData();  // updates the boss on the island's map
}

void SummonEnd::Request(const Callback& callback) {
  SummonEnd record;
  // The opened boxes are counted from the battle log now, and credit uses the number after the
  // answer.
  record.SetSupplyOpenCount(UIDataManager::Instance()->battleLog);
  Post(BattleEnd::report(), callback, record);
}

void SummonEnd::Succeed() {
  const std::string boss = format("{0},{1}", s_id, s_rank);
  credit(*this, supplyOpenCount, Place::Summon, boss);
  // Loot is booked apart from the rewards, under its own place, and only if there is some.
  if (loot_gold > 0) UserData::Instance()->IncResouce(Place::SummonLoot, AddResourceData().AddGold(loot_gold), boss);
  UserRecord& record = *UserRecord::Instance();
  record.SetTotalSummon(t_s, t_s_w, t_s_k, t_s_d);
  record.SetDailySummon(d_s, d_s_w);
  record.UpdateSummon(s_id, s_try, s_rank, s_hp);
  record.UpdateFellowshipSummonExp(s_f_e);
  record.UpdateSummondRankFellowship(s_id, t_s_r);
  showNotices(0, 0, d_s, d_s_w);
  EventRecord::Instance()->UpdateWordEventMissionCount(0, 0, 0, 1);
  GooglePlayManager::Instance()->Leaderboard->ReportSummonSlayerLeaderBoard(s_id, s_rank, w);
  EventRecord::Instance()->AddCountAprilFool(EventFoolsDay::SUMMON);
}

void DefenceEnd::Request(const std::string& point, const Callback& callback) {
  DefenceEnd record;
  record.SetSupplyOpenCount(UIDataManager::Instance()->battleLog);
  Post(BattleEnd::report({{"point", point}}), callback, record);
}

void DefenceEnd::Succeed() {
  UserRecord& record = *UserRecord::Instance();
  // Must come before credit, which updates the player's experience: afterwards, the comparison
  // with the old value would no longer show a gain.
  record.UpdateExp(0, 0, 0, 0, user_exp > UserData::Instance()->Exp, 0);
  // The detail holds the first and the last round, such as 31,35.
  credit(*this, supplyOpenCount, Place::Defence, format("{0},{1}", DefenceManager::Instance()->startRound, last_round));
  record.SetTotalDefence(t_d, t_d_r, t_d_k, t_d_d);
  record.SetDailyDefence(d_d);
  record.UpdateFellowshipDefenceExp(d_d_p, d_f_e);
  showNotices(d_d, last_round, 0, 0);
  EventRecord::Instance()->UpdateWordEventMissionCount(0, 0, 1, 0);
  GooglePlayManager::Instance()->Leaderboard->ReportLeaderBoard(GooglePlayLeaderboard::Kind::defence, t_d);
  // Today's total is set here, whereas a raid adds to its count.
  EventRecord::Instance()->SetCountAprilFool(EventFoolsDay::DEFENCE, d_d);
}

void FellowshipReward::Request(int kind, const Callback& callback) {
  FellowshipReward record;
  // The kind is not among the answer's fields, so the record carries it to Succeed, which needs it
  // to raise the right fellowship.
  record.FellowKind = kind;
  Post({{"kind", kind}}, callback, record);
}

void FellowshipReward::Succeed() {
  // The level rises while the arguments are evaluated, so the entry already names the new level.
  UserData::Instance()->IncResouce(Place::Fellowship, AddResourceData().AddMod(mod_id), raiseFellowship(FellowKind));
  announceLessons();
}
