// The shop. So far only how to ask it for something.
#pragma once

#include <string>

#include "engine/data/json.h"

class RelayStationView {
 public:
  enum class BallKind { None = -1, Normal = 0, Super = 1 };

  struct InitData {
    bool isSuperpassBuy = false, isFirstBuy = false;
    FIELDS(isSuperpassBuy, isFirstBuy)
  };
  static std::string BuildInitData(bool isSuperpassBuy, bool isFirstBuy) {
    return engine::toJson(InitData{isSuperpassBuy, isFirstBuy});
  }
};
