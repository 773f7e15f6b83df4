// The player's party in the conquest. So far there is none.
#pragma once

#include "core/singleton.h"

class ConquestPartyManager : public Singleton<ConquestPartyManager> {
  COMPONENT(ConquestPartyManager, Singleton<ConquestPartyManager>)

  int rank = 0;  // 0 to 5
};
