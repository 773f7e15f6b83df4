// The panel on which the player chooses who begins, follows and ends the chain attacks of a line-up.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/chain_attack_sets.h"

namespace engine {
class List;
}

class ChainAttackController : public engine::Component, public ChainAttackSets {
  COMPONENT(ChainAttackController, engine::Component)
  class ChainAttackSet;

  // Fills the panel. Its owner shows it, and hides it in `close`.
  void SetChainAttackSet(LineupManager::KIND kind, std::function<void()> close);
  void ApplySetting(int index, bool isUsed);
  void TurnOff();
  void SetNoticeText(const std::string& set);
  void SetNoticeTextForFormation(const std::string& text);
  OPERATIONS(TurnOff)

  engine::Ref<engine::List> scrollRect;
  GameObject noChainAttackSetDesc;
  engine::Ref<engine::Text> notice;
  FIELDS(scrollRect, noChainAttackSetDesc, notice)

 private:
  LineupManager::KIND lineupkind = LineupManager::WORLD;
  std::function<void()> turnOffAction;
  std::vector<Set> chainAttackSets;
};

// A row of the panel: the attackers, and what each of them does.
class ChainAttackController::ChainAttackSet : public engine::Component {
  COMPONENT(ChainAttackSet, engine::Component)

  struct Row {
    Set set;
    bool isUsed = false;
    int index = 0;
  };
  void SetData(const Row& row);
  static std::string GetSkillDesc(const HeroData& hero);
  void OnClickApply();
  OPERATIONS(OnClickApply)

  GameObject heroes, usedMark;
  FIELDS((heroes, "Heroes"), usedMark)

 private:
  int index = 0;
  bool isUsed = false;
};
