// The running conquest. So far none runs.
#pragma once

#include <string>

#include "core/base/singleton.h"

class ConquestGameManager : public Singleton<ConquestGameManager> {
  COMPONENT(ConquestGameManager, Singleton<ConquestGameManager>)

  struct Stage {
    int progress = 0;      // of 5, or in percent for bosses and hidden ones
    int named_id = 0;      // the boss
    std::string named_hp;  // what is left of it and of its parts: "1500,300,300"
  };

  int SelectStageId = 0;  // 0: none
  Stage GetSelectStageData() const { return {}; }
};
