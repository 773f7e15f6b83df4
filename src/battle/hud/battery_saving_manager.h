// Lets repeated battles go on behind a dark overlay, to save the battery. So far it is never on.
#pragma once

#include "core/singleton.h"

class BatterySavingManager : public Singleton<BatterySavingManager> {
  COMPONENT(BatterySavingManager, Singleton<BatterySavingManager>)

  bool IsSavingMode() const { return false; }
  // As a scene loads, and as a battle is built anew in its scene.
  void ResetMode() {}
  void ResetModeReload() {}
  void SetMode() {}
};
