// Leaving the running game: the box that asks whether to quit, and the soft restart, which returns to the start scene
// without leaving the application.
#pragma once

#include "core/base/game_object.h"
#include "core/base/until_restart.h"

class GameEnd : public UntilRestart {
 public:
  // Asks whether to quit the game. There is only one such box at a time; it survives scene loads.
  static void Show();
  // The same with another template. This box is destroyed with its scene.
  static void Show(const GameObject& GameEndObject);

  // Soft restart. It destroys all managers, which are created again when they are next used; save their data before.
  static void DestorySingletonAndGameStart();

 private:
  static inline GameObject GameEndPanel;  // the quit box, also after it was closed
};
