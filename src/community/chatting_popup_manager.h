// The chat over all screens. So far there is none.
#pragma once

#include "core/singleton.h"

class ChattingPopupManager : public Singleton<ChattingPopupManager> {
  COMPONENT(ChattingPopupManager, Singleton<ChattingPopupManager>)

  void ReloadChattingPanel() {}  // after every load
};
