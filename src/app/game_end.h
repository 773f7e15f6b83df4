// The two ways out of the running game: the quit box, and the soft restart, which begins anew at the start scene
// without leaving the application.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class GameEnd {
 public:
  // Asks whether to leave the game. There is one box at a time; it survives scene loads.
  static void Show();
  // With a template of the caller's own. This box goes with its scene.
  static void Show(const GameObject& GameEndObject);

  // Managers and whatever else must not outlive a soft restart.
  static void AddSingleton(const GameObject& go) { singletopnList.push_back(go); }
  // What must survive it has to be saved before: every manager goes, and is made anew at its next use.
  static void DestorySingletonAndGameStart();

 private:
  static inline std::vector<GameObject> singletopnList;  // in the order of their making
  static inline GameObject GameEndPanel;                 // the open quit box
};
