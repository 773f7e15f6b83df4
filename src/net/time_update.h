// Tells the player's day: when the daily counters begin anew. So far only whether it was asked since the login.
#pragma once

struct TimeUpdate {
  static inline bool isLoginUpdateComplete = false;
};
