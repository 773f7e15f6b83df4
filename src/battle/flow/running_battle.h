// The managers of the running battle, as the AI reaches them. Each is none outside a battle. (What the server knows of
// it is `RunningBattle` in server/account.h.)
#pragma once

#include <vector>

#include "battle/loading/factory_manager.h"
#include "battle/units/units.h"

namespace running {

inline engine::Ref<StageResourceManager> hub() {
  return FactoryManager::Instance() ? FactoryManager::Instance()->ResourceManager : nullptr;
}
inline engine::Ref<StagePlayController> play() {
  return FactoryManager::Instance() ? FactoryManager::Instance()->PlayController : nullptr;
}
inline engine::Ref<StageUnitController> units() { return hub() ? hub()->unitController : nullptr; }
inline engine::Ref<BattleTargetManager> targets() { return hub() ? hub()->targetmanager : nullptr; }

// Whether the waves come at a place that is held: bosses enter with them, and each is won by itself.
bool isDefence();
// The player reads its result. Behind the lobby the last battle is kept, switched off.
bool isOver();

}  // namespace running
