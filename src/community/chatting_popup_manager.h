// The chat over all screens. So far there is none.
#pragma once

#include "core/singleton.h"

class ChattingPopupManager : public Singleton<ChattingPopupManager> {
  COMPONENT(ChattingPopupManager, Singleton<ChattingPopupManager>)

  void ReloadChattingPanel() {}  // after every load
  // Tells everybody of a hero that reached a rank or tech worth telling.
  void AddRankUp(int /*heroId*/, int /*resultRank*/) {}
  void AddTechUp(int /*heroId*/, int /*resultTech*/) {}
};
