// Tells the game server of a new installation.
#pragma once

class New {
 public:
  static void Request();
};
