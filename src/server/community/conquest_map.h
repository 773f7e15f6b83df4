// The stages of a conquest: which are open, their progress, and the members' signals.
#pragma once

#include <string>
#include <vector>

#include "modes/war_island/conquest/conquest_game_data.h"
#include "rules/conquest.h"

class ConquestScript;
struct GameTables;

class ConquestMap {
 public:
  using Stage = ConquestGameData::Stage;

  ConquestMap(const GameTables& tables, int grade);

  const std::vector<Stage>& stages() const { return stages_; }
  const Stage& stage(int id) const;  // refuses if there is no such stage
  const ConquestScript& rowOf(int id) const;
  bool isConquered(int id) const;
  int conquered() const;
  bool isWon() const { return isConquered(conquest::throne); }  // the king has fallen

  void advance(int id, int progress);  // adds progress towards the stage's goal
  void setBoss(int id, const std::vector<int>& hitPoints, int whole);

  void mark(const std::string& member, int id, ConquestGameData::SignalKind kind);
  void unmark(const std::string& member);
  const std::string& markedBy(int id) const { return givers_[placeOf(id)]; }  // empty if there is no signal

 private:
  std::size_t placeOf(int id) const;
  bool isOpen(std::size_t place) const;
  void endSignal(std::size_t place);
  void update();

  const GameTables& tables_;
  std::vector<Stage> stages_;
  std::vector<std::string> givers_;  // nicknames of the members who gave the signals, by stage
};
