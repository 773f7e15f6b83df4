// Objects that survive scene loads, but not a soft restart, such as managers. GameEnd derives from this class and
// destroys them.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class UntilRestart {
 public:
  static void AddSingleton(const GameObject& go) { singletopnList.push_back(go); }

 protected:
  static inline std::vector<GameObject> singletopnList;  // in order of creation
};
