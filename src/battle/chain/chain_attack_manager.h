// Chain attacks, in which three heroes strike one who lies on the ground. So far it knows who lies there; nobody
// strikes.
#pragma once

#include <vector>

#include "data/player/lineup_manager.h"
#include "engine/scene/component.h"

class CinemaPlay;
class CommandParameters;
class StageUnitStatus;

class ChainAttackManager : public engine::Component {
  COMPONENT(ChainAttackManager, engine::Component)
  using Targets = std::vector<engine::Ref<StageUnitStatus>>;

  bool isBlueAutoUse = false;          // the game calls them, as soon as it can
  engine::Ref<CinemaPlay> cinemaPlay;  // may be none

  void InitChainAttack(LineupManager::KIND /*kind*/, LineupManager::ENEMY /*enemyKind*/) {}
  void PlayEventChainAttack() {}
  void commandPlayChainAttack(const CommandParameters&) {}

  // `isBlue` is the side that could strike.
  void AddChainAttackTarget(bool isBlue, const engine::Ref<StageUnitStatus>& targetStatus);
  void RemoveChainAttackTarget(bool isBlue, const engine::Ref<StageUnitStatus>& targetStatus);
  Targets blueTargets, redTargets;
};
