// Buff that a crystal gives when it is destroyed, or that is given once all crystals are destroyed.
#pragma once

#include "core/base/game_object.h"

class InteractionEffect {
 public:
  enum class INTERACTION_KIND { NONE, TOMBSTONE };
  enum class TARGET_KIND { NONE, ENEMY, OUR_TEAM, SUPER_MONSTER };

  // Return the buff of the object with this index, and its target; 0 and NONE for an index without one.
  static int GetBuff(INTERACTION_KIND kind, int index);
  static TARGET_KIND GetTargetKind(INTERACTION_KIND kind, int index);

  void SetRandomEffect(const GameObject& source, INTERACTION_KIND kind, int index);
  void SetAllClearEffect(INTERACTION_KIND kind);
  void AddBuffToTargetList() const;

  TARGET_KIND target_kind = TARGET_KIND::NONE;
  int buffID = 0;
  GameObject interactionObj;  // the crystal that gives the buff; nullptr for the buff of all crystals together
};
