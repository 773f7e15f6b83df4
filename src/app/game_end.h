// The two ways out of the running game: the quit box, and the soft restart, which begins anew at the start scene
// without leaving the application.
#pragma once

#include "core/base/game_object.h"
#include "core/base/until_restart.h"

class GameEnd : public UntilRestart {
 public:
  // Asks whether to leave the game. There is one box at a time; it survives scene loads.
  static void Show();
  // With a template of the caller's own. This box goes with its scene.
  static void Show(const GameObject& GameEndObject);

  // What must survive it has to be saved before: every manager goes, and is made anew at its next use.
  static void DestorySingletonAndGameStart();

 private:
  static inline GameObject GameEndPanel;  // the open quit box
};
