// Decides whether a notice, a chain attack or a popup that opens by itself may interrupt the player now.
// Code that shows one asks `mayInterrupt` first.
#pragma once

enum class Moment {
  Loading,
  Lesson,      // a tutorial step is running
  DarkScreen,  // power saving: battles continue on a dark screen
  Pause,
  CutScene,
  BattleOver,  // a battle has ended, and the player hasn't left it yet
  Window,      // a popup is open or about to open, or GameMaster::isJumping()
};

enum class Interruption {
  Notice,        // something is ready; can be shown later
  Announcement,  // of the world chat
  Window,        // a popup that opens without a press
  ChainAttack,
};

bool mayInterrupt(Interruption by);
bool isNow(Moment moment);

// Registers a function that returns whether a moment is now. If a moment has several, one that returns true is enough.
// Called at program start.
int registerMoment(Moment moment, bool (*isNow)());
