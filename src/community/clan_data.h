// The player's clan. So far only whether there is one.
#pragma once

#include "core/singleton.h"
#include "data/record_types.h"

class ClanData : public Singleton<ClanData> {
  COMPONENT(ClanData, Singleton<ClanData>)

  enum State { None = 0, JoinWait = 1, Join = 2 };
  State state = None;

  // Tells the clan of a find, when it is worth telling.
  void ReqLooting(RecordTypes::Place /*place*/, int /*mod_id*/, int /*item_id*/, const std::string& /*data*/) {}
};
