// Decides whether a popup, notice or cut-scene may interrupt the player now. All of them ask `mayInterrupt` first.
#pragma once

enum class Moment {
  Loading,
  Lesson,      // a tutorial step is running
  DarkScreen,  // power saving: battles continue on a dark screen
  Pause,
  CutScene,
  BattleOver,  // the player is reading the result
  Window,      // a popup is open, or about to open after the login
};

enum class Interruption {
  Notice,        // something is ready; can be shown later
  Announcement,  // in the chat
  Invitation,
  Window,  // a popup that opens without a press
  ChainAttack,
};

bool mayInterrupt(Interruption by);
bool isNow(Moment moment);

// Registers the function that tells whether a moment is now. Called once per moment, at program start.
int registerMoment(Moment moment, bool (*isNow)());
