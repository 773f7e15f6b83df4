// Chain attacks, in which up to three heroes attack a knocked-down enemy: when a side can start one, which enemy it
// attacks, and how that is shown. Each side has one chain attack per battle. The player's starts by a button or
// automatically, the opponent's always automatically.
#pragma once

#include <array>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

class CinemaPlay;
class StageUnitStatus;
namespace commands {
struct ChainAttack;
}

class ChainAttackManager : public engine::Component {
  COMPONENT(ChainAttackManager, engine::Component)
  using Targets = std::vector<engine::Ref<StageUnitStatus>>;
  // First, second, finish; the last two may be nullptr.
  using Attackers = std::array<GameObject, LineupManager::chainMax>;

  bool isBlueAutoUse = false;  // the player's chain attack starts automatically, as soon as it can
  bool isPlayingChainAttack = false;
  engine::Ref<CinemaPlay> cinemaPlay;  // nullptr until a side has a chain attack, or a story starts one

  void InitChainAttack(LineupManager::KIND kind, LineupManager::ENEMY enemyKind);

  // `isBlue`: whether the target can be attacked by the blue side.
  void AddChainAttackTarget(bool isBlue, const engine::Ref<StageUnitStatus>& targetStatus);
  void RemoveChainAttackTarget(bool isBlue, const engine::Ref<StageUnitStatus>& targetStatus);
  Targets blueTargets, redTargets;

  void ClickChainAttack();
  // For a story: the NPC that helps the player (GetLinkUnit) attacks alone, whether or not the target is knocked down.
  // Uses up neither side's chain attack.
  void PlayEventChainAttack();
  // For developers: the player's side attacks the first enemy that can move.
  void PlayChainAttackForTest();
  OPERATIONS(PlayChainAttackForTest)

  void commandPlayChainAttack(const commands::ChainAttack& attack);

  void onDisabled() override;

 private:
  struct Side {
    LineupManager::Ids heroIds;  // as stored for the line-up
    Attackers attackers;
    bool isArmed = false;
  };
  const Side& side(bool isBlue) const { return isBlue ? blue : red; }

  void buildCinema();
  engine::Sequence CheckChainAttack();
  void CheckEnableBlueChainAttack();
  void CheckEnableRedChainAttack() { CheckAutoChainAttack(false); }
  void CheckAutoChainAttack(bool isBlue);
  void SetChainAttackButton();
  GameObject readyTarget(bool isBlue) const;  // nullptr while the side can't attack
  GameObject GetTarget(bool isBlue) const;
  bool areAttackersReady(bool isBlue) const;
  void SendChainAttackCommand(const Attackers& attackers, const GameObject& target, bool isForced);

  // Show the attack as a cut-scene, or in short on the battlefield.
  engine::Sequence PlayChainAttack(Attackers attackers, GameObject target);
  engine::Sequence PlayChainAttackSkip(Attackers attackers, GameObject target);

  Side blue, red;
  int firstHeroNo = -1;  // slot of the hero that has the chain button
  engine::SequenceHandle checkSequence;
};
