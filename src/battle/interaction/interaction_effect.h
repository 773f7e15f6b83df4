// The buff that a crystal sets free when it falls, or that all of them do together.
#pragma once

#include "core/base/game_object.h"

class InteractionEffect {
 public:
  enum class INTERACTION_KIND { NONE, TOMBSTONE };
  enum class TARGET_KIND { NONE, ENEMY, OUR_TEAM, SUPER_MONSTER };

  // Of the so-manieth object; 0 and NONE beyond the tables.
  static int GetBuff(INTERACTION_KIND kind, int index);
  static TARGET_KIND GetTargetKind(INTERACTION_KIND kind, int index);

  void SetRandomEffect(const GameObject& source, INTERACTION_KIND kind, int index);
  void SetAllClearEffect(INTERACTION_KIND kind);
  void AddBuffToTargetList() const;

  TARGET_KIND target_kind = TARGET_KIND::NONE;
  int buffID = 0;
  GameObject interactionObj;  // none for the all-clear
};
