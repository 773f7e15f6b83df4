// The world map, once a battle there has begun (start_requests.h). A stage's progress, `stage_now`, counts its parts
// from 1; one beyond the last it is complete, and each further step is a level of its challenge.
#pragma once

#include "battle/flow/battle_end.h"
#include "modes/campaign/world/weekly_missions.h"
#include "net/server_request.h"

struct StageEnd : ServerRequest<StageEnd, BattleRewards, WeeklyMissions> {
  static constexpr bool isQuiet = true;
  int stage_id = 0, stage_now = 0;
  int r_item_id = 0, r_spray_id = 0;
  bool s_f = false;                              // the stage, or this level of its challenge, is won for the first time
  int r_ball_super = 0;                          // for that
  int t_w = 0, t_w_w = 0, t_w_k = 0, t_w_d = 0;  // battles, wins, kills and deaths so far
  int t_w_c = 0, t_w_c_w = 0, t_w_c_k = 0, t_w_c_d = 0;  // the same of the challenges
  int d_w = 0, d_w_w = 0;                                // today's battles and wins
  int a_c_c = 0;                                         // more plays a day on the war island
  FIELDS_WITH(ServerRequest, stage_id, stage_now, r_ball_super, r_item_id, r_spray_id, s_f, t_w, t_w_w, t_w_k, t_w_d,
              t_w_c, t_w_c_w, t_w_c_k, t_w_c_d, d_w, d_w_w, a_c_c)

  static void Request(const Callback& callback) { Post(BattleEnd::report(), callback); }
  void Succeed() override;
  void Failed() override;

  // Percent of the stage, or 100 and the level of its challenge.
  static std::string getStageValue(int stageId, int stageNow);

 private:
  void credit() const;
  void creditFirstClear() const;
  void noteMissions();
};

// The super ball that lies beside a cleared stage. One at a time, so that the cards of each are seen.
struct StageReward : ServerRequest<StageReward, WeeklyMissions> {
  int stage_id = 0;
  std::vector<std::optional<std::string>> kind;  // "r_gold", "r_mod_id"
  std::vector<int> value;
  FIELDS_WITH(ServerRequest, stage_id, kind, value)

  static void Request(int stage, const Callback& callback) { Post({{"stage_id", stage}}, callback); }
  void Succeed() override;
};

// A complete stage goes to another level of its challenge.
struct ChallengeLevel {
  int stage_id = 0, stage_now = 0;
  FIELDS(stage_id, stage_now)
  void store() const;
};
struct StageUpgrade : ServerRequest<StageUpgrade, ChallengeLevel> {
  static void Request(int stage, const Callback& callback) { Post({{"stage_id", stage}}, callback); }
  void Succeed() override { store(); }
};
struct StageDowngrade : ServerRequest<StageDowngrade, ChallengeLevel> {
  static void Request(int stage, const Callback& callback) { Post({{"stage_id", stage}}, callback); }
  void Succeed() override { store(); }
};

struct StageChallengeRank : Question<StageChallengeRank> {
  std::vector<TopRanking> t_l;
  FIELDS_WITH(HttpHandler, t_l)

  static void Request(int stageId, const Callback& callback) { Post({{"stage_id", stageId}}, callback); }
};

struct StageWeeklyMissionReward : ServerRequest<StageWeeklyMissionReward> {
  int mission_id = 0, r_gold = 0, r_chip = 0;
  FIELDS_WITH(HttpHandler, mission_id, r_gold, r_chip)

  // `npc` is the mission's slot, from 1.
  static void Request(int npc, const Callback& callback) { Post({{"npc", npc}}, callback); }
  void Succeed() override;
};
