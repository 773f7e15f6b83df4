// Chain attacks, in which up to three heroes strike one who lies on the ground: when a side may, whom it strikes, and
// how that is shown. Each side has one in a battle; the player's calls it by a button or by itself, the opponent's
// always by itself.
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
  using Attackers = std::array<GameObject, LineupManager::chainMax>;  // first, second, finish; the later may be none

  bool isBlueAutoUse = false;  // the game calls them, as soon as it can
  bool isPlayingChainAttack = false;
  engine::Ref<CinemaPlay> cinemaPlay;  // none in a battle in which nobody can chain

  void InitChainAttack(LineupManager::KIND kind, LineupManager::ENEMY enemyKind);

  // `isBlue` is the side that could strike.
  void AddChainAttackTarget(bool isBlue, const engine::Ref<StageUnitStatus>& targetStatus);
  void RemoveChainAttackTarget(bool isBlue, const engine::Ref<StageUnitStatus>& targetStatus);
  Targets blueTargets, redTargets;

  void ClickChainAttack();
  // A story's: the guest strikes alone, whether or not the target lies, and no side has spent its own.
  void PlayEventChainAttack();
  // For developers: the player's side strikes the first enemy that can move.
  void PlayChainAttackForTest();
  OPERATIONS(PlayChainAttackForTest)

  void commandPlayChainAttack(const commands::ChainAttack& attack);

  void onDisabled() override;

 private:
  struct Side {
    LineupManager::Ids heroIds;  // as stored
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
  GameObject readyTarget(bool isBlue) const;  // none while the side can't attack
  GameObject GetTarget(bool isBlue) const;
  bool areAttackersReady(bool isBlue) const;
  void SendChainAttackCommand(const Attackers& attackers, const GameObject& target, bool isForced);

  // With the cut-scene, and on the field.
  engine::Sequence PlayChainAttack(Attackers attackers, GameObject target);
  engine::Sequence PlayChainAttackSkip(Attackers attackers, GameObject target);

  Side blue, red;
  int firstHeroNo = -1;  // the slot that bears the button
  engine::SequenceHandle checkSequence;
};
