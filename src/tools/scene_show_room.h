// The developers' room in which models show their skills. So far only whether they cast their buffs there.
#pragma once

class SceneShowRoom {
 public:
  static inline bool isBuffActive = false;
  static bool getBuffActive() { return isBuffActive; }
};
