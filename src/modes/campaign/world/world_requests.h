// Requests for the world map. Its battles start in start_requests.h.
#pragma once

#include "battle/flow/battle_end.h"
#include "modes/campaign/world/weekly_missions.h"
#include "net/server_request.h"

struct StageEnd : ServerRequest<StageEnd, BattleRewards, WeeklyMissions> {
  static constexpr bool isQuiet = true;
  int stage_id = 0, stage_now = 0;
  int r_item_id = 0, r_spray_id = 0;
  bool s_f = false;                                      // first win of the stage, or of this level of its challenge
  int r_ball_super = 0;                                  // super balls for the first win
  int t_w = 0, t_w_w = 0, t_w_k = 0, t_w_d = 0;          // total battles, wins, kills and deaths
  int t_w_c = 0, t_w_c_w = 0, t_w_c_k = 0, t_w_c_d = 0;  // the same for challenges
  int d_w = 0, d_w_w = 0;                                // today's battles and wins
  int a_c_c = 0;                                         // additional daily battles on the war island
  FIELDS_WITH(ServerRequest, stage_id, stage_now, r_ball_super, r_item_id, r_spray_id, s_f, t_w, t_w_w, t_w_k, t_w_d,
              t_w_c, t_w_c_w, t_w_c_k, t_w_c_d, d_w, d_w_w, a_c_c)

  static void Request(const Callback& callback) { Post(BattleEnd::report(), callback); }
  void Succeed() override;
  void Failed() override;

  // Returns the stage's progress in percent; 100 plus the level in a challenge.
  static std::string getStageValue(int stageId, int stageNow);

 private:
  void credit() const;
  void creditFirstClear() const;
  void noteMissions();
};

// Takes the super ball beside a completed stage. One per request, so that the player sees each one's rewards.
struct StageReward : ServerRequest<StageReward, WeeklyMissions> {
  int stage_id = 0;
  // Kinds of rewards, such as "r_gold" or "r_mod_id"; parallel to `value`.
  std::vector<std::optional<std::string>> kind;
  std::vector<int> value;
  FIELDS_WITH(ServerRequest, stage_id, kind, value)

  static void Request(int stage, const Callback& callback) { Post({{"stage_id", stage}}, callback); }
  void Succeed() override;
};

// The new level of a stage's challenge.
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

struct StageChallengeRank : ReadRequest<StageChallengeRank> {
  std::vector<TopRanking> t_l;
  FIELDS_WITH(HttpHandler, t_l)

  static void Request(int stageId, const Callback& callback) { Post({{"stage_id", stageId}}, callback); }
};

struct StageWeeklyMissionReward : ServerRequest<StageWeeklyMissionReward> {
  int mission_id = 0, r_gold = 0, r_chip = 0;
  FIELDS_WITH(HttpHandler, mission_id, r_gold, r_chip)

  // `npc`: slot of the mission, from 1.
  static void Request(int npc, const Callback& callback) { Post({{"npc", npc}}, callback); }
  void Succeed() override;
};
