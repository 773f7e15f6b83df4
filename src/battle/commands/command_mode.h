// What the command bus does with a battle.
#pragma once

// The base of CommandManager, so that the modes keep its name.
struct CommandModes {
  enum Mode { PLAY = 0, RECODING = 1, REPLAY = 2, HOST = 3, CLIENT = 4, PLAYCLIENT = 5 };
};
