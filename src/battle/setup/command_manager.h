// The bus on which everything travels that a recorded battle must repeat. So far it only knows its modes.
#pragma once

#include "core/singleton.h"

class CommandManager : public Singleton<CommandManager> {
  COMPONENT(CommandManager, Singleton<CommandManager>)

  enum Mode { PLAY = 0, RECODING = 1, REPLAY = 2, HOST = 3, CLIENT = 4, PLAYCLIENT = 5 };

  // Plays what the log holds of the battle's opening.
  void startDirectionLog() {}
};
