// The stages of the conquest, numbered from 1 without gaps. What kind a stage is decides how its battle goes.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/stage_data_script.h"

class ConquestScript : public Table<ConquestScript> {
 public:
  // CONTROL is fought like a defence, NAMED like a summoning, the others like a stage of the world map.
  enum StageKind : int { None = 0, NORMAL = 1, RANDOM = 2, CONTROL = 3, NAMED = 4, BOSS = 5, HIDDEN = 6 };

  // The rank of the enemies by that of the party, from E to S.
  static constexpr std::array STAGE_RANK{10, 20, 30, 40, 50, 70};
  static constexpr std::array SUMMON_RANK{10, 20, 30, 40, 50, 70};
  static constexpr std::array DEFENCE_RANK{10, 20, 30, 40, 50, 70};

  int id = 0;
  StageKind stage_kind = None;
  std::string name;
  std::string map_name;       // the id of a world stage whose map it shares
  std::vector<int> map_face;  // the units whose faces are shown before the battle
  int buff = 0;
  std::vector<int> random_buff;
  StageDataScript::ENV env_kind = StageDataScript::NONE;
  std::array<float, STAGE_RANK.size() + 1> env_value{};  // a factor on what the weather spoils, by the party's rank

  bool isPlain() const { return stage_kind == NORMAL || stage_kind == RANDOM; }
  bool isBossStage() const { return stage_kind == NAMED || stage_kind == BOSS || stage_kind == HIDDEN; }
  bool hasMission() const { return isPlain(); }  // an extra task
  // With which a stage is conquered: heroes left standing, rounds held (each counts two), or percent of a boss.
  int goal() const;
  int enemyRank(int rank) const;  // 0 for a rank that there isn't
  int bossId() const;             // who is named as the stage's boss

  static int CONQUEST_STAGE_MAX() { return int(GET_LIST().size()); }
  // 0 when there is no such stage or rank.
  static int GET_RANK(int id, int rank);

  void read(Cells& row);
};
