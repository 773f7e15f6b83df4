// The conditional buffs that tell the unit's ConditionBuffManager when they come or go. The others wait until their
// family is worked out the next time.
#pragma once

#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/ibuff.h"
#include "engine/scene/scene_object.h"

// Gives its Value for each enemy, and counts them at once.
class PerEnemyBuff : public IBuff {
 public:
  void DoBegin() override {
    IBuff::DoBegin();
    if (const auto conditions = Target->get<ConditionBuffManager>()) conditions->SetConditionB();
  }
};

class BuffGetHpEnemy : public PerEnemyBuff {};
class BuffGetAtkEnemy : public PerEnemyBuff {};
class BuffGetDefEnemy : public PerEnemyBuff {};
class BuffGetAtkSpeedEnemy : public PerEnemyBuff {};
class BuffGetMoveSpeedEnemy : public PerEnemyBuff {};

// Gives its Value for each death or kill, and takes one of them along when it ends.
template <auto countDown, ConditionBuffManager::Slot slot>
class CountingBuff : public IBuff {
 public:
  void DoEnd() override {
    IBuff::DoEnd();
    if (const auto conditions = Target->get<ConditionBuffManager>()) (*conditions.*countDown)(slot);
  }
};
using BuffDeathGetAtk = CountingBuff<&ConditionBuffManager::DecConditionGCount, ConditionBuffManager::ATK>;
using BuffDeathGetDef = CountingBuff<&ConditionBuffManager::DecConditionGCount, ConditionBuffManager::DEF>;
using BuffDeathGetAtkSpeed = CountingBuff<&ConditionBuffManager::DecConditionGCount, ConditionBuffManager::ATK_SPEED>;
using BuffDeathGetMoveSpeed = CountingBuff<&ConditionBuffManager::DecConditionGCount, ConditionBuffManager::MOVE_SPEED>;
using BuffKillGetAtk = CountingBuff<&ConditionBuffManager::DecConditionHCount, ConditionBuffManager::ATK>;
using BuffKillGetDef = CountingBuff<&ConditionBuffManager::DecConditionHCount, ConditionBuffManager::DEF>;
using BuffKillGetAtkSpeed = CountingBuff<&ConditionBuffManager::DecConditionHCount, ConditionBuffManager::ATK_SPEED>;
using BuffKillGetMoveSpeed = CountingBuff<&ConditionBuffManager::DecConditionHCount, ConditionBuffManager::MOVE_SPEED>;
using BuffTeamDeathGetAtk = CountingBuff<&ConditionBuffManager::DecConditionJCount, ConditionBuffManager::ATK>;
using BuffTeamDeathGetDef = CountingBuff<&ConditionBuffManager::DecConditionJCount, ConditionBuffManager::DEF>;
using BuffTeamDeathGetAtkSpeed =
    CountingBuff<&ConditionBuffManager::DecConditionJCount, ConditionBuffManager::ATK_SPEED>;
using BuffTeamDeathGetMoveSpeed =
    CountingBuff<&ConditionBuffManager::DecConditionJCount, ConditionBuffManager::MOVE_SPEED>;
