#include "rewards/result_ui_data.h"

void ResultUIData::initStage() {
  kind = GameMaster::STAGE;
  if (const auto stage = GameMaster::Instance()->GetSelectedStageData()) title = stage->Name;
}

void ResultUIData::AddPoint(int points, int ranking) {
  point = points;
  point_ranking = ranking;
}

void ResultUIData::AddMyTopPoint(int points, int ranking) {
  my_top_point = points;
  my_top_ranking = ranking;
}
