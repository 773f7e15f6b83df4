// May something come between the player and what is going on? Whoever would interrupt asks here.
#pragma once

enum class Moment {
  Loading,
  Lesson,      // the tutorial leads
  DarkScreen,  // the battles go on unattended, to save power
  Pause,
  CutScene,
  BattleOver,  // the player reads the result
  Window,      // one is open, or about to greet the player
};

enum class Interruption {
  Notice,        // that something is ready; it can wait
  Announcement,  // of the chat
  Invitation,
  Window,  // that opens by itself
  ChainAttack,
};

bool mayInterrupt(Interruption by);
bool isNow(Moment moment);

// Whoever brings a moment about tells once how it is known.
int tellMoment(Moment moment, bool (*isNow)());
