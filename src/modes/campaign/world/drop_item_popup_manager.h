// The popup that tells what a battle may drop. So far it doesn't open.
#pragma once

#include "lobby/not_yet.h"

class StageDataScript;

class DropItemPopupManager {
 public:
  static bool isShown() { return false; }
  static void SetWorldDropPopup(const StageDataScript&) { TellNotYetWritten(); }
  static void SetLeagueDropPopup() { TellNotYetWritten(); }
  static void SetDefenceDropPopup() { TellNotYetWritten(); }
  static void SetSummonDropPopup() { TellNotYetWritten(); }
  static void SetConquestDropPopup() { TellNotYetWritten(); }
};
