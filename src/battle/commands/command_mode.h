// Modes of the command bus.
#pragma once

// Base class of CommandManager, which lets other code write CommandManager::REPLAY.
struct CommandModes {
  enum Mode { PLAY = 0, RECODING = 1, REPLAY = 2, HOST = 3, CLIENT = 4, PLAYCLIENT = 5 };
};
