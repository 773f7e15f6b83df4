// The player's progress on the world map.
#include <algorithm>

#include "data/player/user_data.h"
#include "data/tables/stage_data_script.h"
#include "rules/goals.h"

const StageInfo& UserData::stage(int stage_id) const {
  static const StageInfo untouched;
  const auto found = stages.find(stage_id);
  return found == stages.end() ? untouched : found->second;
}

bool UserData::IsCompletedStage(int stage_id) const {
  const TableRow<StageDataScript> script = StageDataScript::GET(stage_id);
  return script && script->isComplete(GetStageNow(stage_id));
}

bool UserData::IsCompletedStage() const {
  return std::ranges::all_of(StageDataScript::GET_LIST(),
                             [this](const auto& row) { return IsCompletedStage(row->ID); });
}

void UserData::SetStageNow(int stage_id, int stage_now) {
  if (!IsCompletedStage(stage_id)) stages[stage_id].stage_now = stage_now;
}

void UserData::SetStageUpgradeOrDowngrade(int stage_id, int stage_now) {
  if (IsCompletedStage(stage_id)) stages[stage_id].stage_now = stage_now;
}

bool UserData::IsCompleteChallenge(int stageID, int challengeNo) const {
  const std::vector<int>& won = stage(stageID).s_f;
  return challengeNo > 0 && challengeNo <= int(won.size()) && won[std::size_t(challengeNo - 1)] == 1;
}

void UserData::SetCompleteChallenge(int stageID, int challengeNo) {
  if (challengeNo < 1 || challengeNo > StageDataScript::CHALLENGE_MAX) return;
  std::vector<int>& won = stages[stageID].s_f;
  won.resize(std::max(won.size(), std::size_t(challengeNo)));
  won[std::size_t(challengeNo - 1)] = 1;
}

int UserData::GetCompleteChallengeLevelCount(int challengeNo) const {
  return int(std::ranges::count_if(StageDataScript::GET_LIST(),
                                   [&](const auto& row) { return IsCompleteChallenge(row->ID, challengeNo); }));
}

bool UserData::IsCompleteChallengeLevel(int challengeNo) const {
  return GetCompleteChallengeLevelCount(challengeNo) >= stagesToMaster;
}
