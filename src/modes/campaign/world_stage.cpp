#include "modes/campaign/world_stage.h"

#include "core/zq_color.h"
#include "data/stage_data_script.h"
#include "data/user_data.h"

// Each level of a challenge adds one to the hundred.
int WorldStage::GetStageProgressInt(const StageDataScript& stage, int stageNow) {
  const int parts = stage.SubStageCount;
  return stageNow > parts + 1 ? stageNow - parts + 99 : std::max(stageNow - 1, 0) * 100 / std::max(parts, 1);
}

int WorldStage::GetStageProgressInt(const StageDataScript& stage) {
  return GetStageProgressInt(stage, UserData::Instance()->GetStageNow(stage.ID));
}

std::string WorldStage::GetStageProgress(const StageDataScript& stage, int stageNow) {
  return std::to_string(GetStageProgressInt(stage, stageNow)) + "%";
}

std::string WorldStage::GetStageProgressHTML(const StageDataScript& stage) {
  return ZQColor::SetColorHtml(ZQColor::YELLOW, GetStageProgress(stage, UserData::Instance()->GetStageNow(stage.ID)));
}
