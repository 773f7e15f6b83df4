// A unit's record in its team. Caches what the battle's many searches for units check in every frame.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "data/tables/unit.h"

class StageAIHandler;
class StageAnimationHandler;
class StageBuffHandler;
class StageUnitScript;
class StageUnitStatus;
class SuperMonsterController;

// The queries' `wave` is that of the play controller, counted from 0. A destroyed unit counts as dead.
class BattleUnit {
 public:
  void Init(const GameObject& go, bool isSummon, bool isLinkUnit, int wave);

  GameObject unit;
  bool IsSummon = false;
  bool IsLinkUnit = false;  // the helper that the map gives the player
  bool IsLineOut = false;
  bool IsAutoSkill = false;
  bool IsMobItem = false;
  bool IsDontTargetPart = false;  // part of a boss that can only be hit during the boss's special skill
  bool isWaveType = false;
  int waveNo = 0;  // counted from 1; 0: all waves
  Unit::KIND Kind = Unit::KIND::NONE;
  Unit::CHAIN_KIND chainKind = Unit::CHAIN_KIND::NONE;
  TableRow<StageUnitScript> Script;
  engine::Ref<StageUnitStatus> status;
  engine::Ref<StageBuffHandler> buffhandler;
  engine::Ref<StageAIHandler> aihandler;
  engine::Ref<StageAnimationHandler> anihandler;
  engine::Ref<SuperMonsterController> supermController;  // for a boss's part: the boss's controller

  bool IsActive() const;
  bool IsStart() const;
  bool IsInWave(int wave) const;
  bool IsInSection(int wave) const { return isWaveType ? IsStart() : IsInWave(wave); }
  bool IsDie() const;
  bool IsEnd() const;
  bool IsMob() const { return Unit::isMobKind(Kind); }
  bool IsDontTarget(const GameObject& attacker) const;
  bool IsMoveable() const;
  bool IsTargetParts() const;
  bool IsPreLoadingMob() const;
  bool IsTargetOK(const GameObject& attacker, int wave, bool isIncludeHide) const;

  GameObject GetTarget() const;
  void SetChainKind();
  Unit::CHAIN_KIND GetChainKind() const { return chainKind; }
};
