// The heroes of the league's opponents, as the player had them analysed, by name.
#pragma once

#include "data/player/hero_info.h"
#include "data/records/record_data_by_key.h"

struct AnalysisData {
  std::string nickname;
  engine::Date date;
  std::vector<HeroInfo> hero_info;
  FIELDS(nickname, date, hero_info)
};

class RecordDataAnalysis : public RecordDataByKey<AnalysisData, &AnalysisData::nickname> {
 public:
  RecordDataAnalysis() : RecordDataByKey(Analysis) {}
};
