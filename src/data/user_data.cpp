/*
 * Tells from the player's progress and the table of stages how far a stage is played.
 */
#include "data/user_data.h"

#include "data/stage_data_script.h"

REGISTER(UserData)

int UserData::GetStageNow(int stage_id) const {
  const auto stage = StageNow.find(stage_id);
  return stage == StageNow.end() ? 0 : stage->second;
}

bool UserData::IsCompletedStage(int stage_id) const {
  const TableRow<StageDataScript> stage = StageDataScript::GET(stage_id);
  // With a SubStageCount of 3, a stage is completed from progress 4 on.
  return stage && stage->SubStageCount < GetStageNow(stage_id);
}
