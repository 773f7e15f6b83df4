// Which sets of heroes a line-up can chain with, which of them it keeps when it changes, and the panel on which the
// player chooses one. A set is stored as three unit ids, "4,5,0", with 0 for an empty place.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

namespace engine {
class List;
}

class ChainAttackController : public engine::Component {
  COMPONENT(ChainAttackController, engine::Component)
  using Set = std::array<std::shared_ptr<HeroData>, LineupManager::chainMax>;  // first, second, finish
  class ChainAttackSet;

  // All triples, then the pairs, then those who strike alone.
  static std::vector<Set> MakeChainAttackSetList(const LineupManager::Heroes& lineup);
  static std::string GetFirstChainAttackSet(const LineupManager::Heroes& lineup);
  static bool IsUsedSet(const Set& set, const LineupManager::Ids& stored);
  // The stored set, unless an empty place of it can be filled by now.
  static std::string GetNewChainAttackSet(LineupManager::KIND kind);
  // What the line-up is to have once a hero has taken another's slot.
  static std::string GetNewChainAttackSet(LineupManager::KIND kind, int slot_index, int old_hero_id, int new_hero_id);
  // Chooses anew for all line-ups, and tells the server.
  static void SetAllChainAttackers();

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

// One row of the panel: who strikes, and what each of them does.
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
