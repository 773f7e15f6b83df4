// The days on which the player came. So far there is no such popup: the day's reward simply lies in the mailbox.
#pragma once

#include "lobby/not_yet.h"

class PopupAttendance {
 public:
  static void SHOW() { TellNotYetWritten(); }
  // What follows a login: a package on offer, the events, then the attendance.
  static void SHOW_WITH_PACKAGE_EVENT_EVENT() {}
};
