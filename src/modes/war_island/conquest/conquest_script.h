// Table of the conquest's stages, numbered from 1 without gaps. A stage's kind decides how its battle works.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/tables/table.h"
#include "data/tables/stage_data_script.h"

class ConquestScript : public Table<ConquestScript> {
 public:
  // CONTROL is played like a defence, NAMED like a raid, the others like a stage of the world map.
  enum StageKind : int { None = 0, NORMAL = 1, RANDOM = 2, CONTROL = 3, NAMED = 4, BOSS = 5, HIDDEN = 6 };

  // Ranks of the enemies, by the party's grade from E to S.
  static constexpr std::array STAGE_RANK{10, 20, 30, 40, 50, 70};
  static constexpr std::array SUMMON_RANK{10, 20, 30, 40, 50, 70};
  static constexpr std::array DEFENCE_RANK{10, 20, 30, 40, 50, 70};

  int id = 0;
  StageKind stage_kind = None;
  std::string name;
  std::string map_name;       // id of the world stage whose map is used
  std::vector<int> map_face;  // ids of the units whose faces are shown before the battle
  int buff = 0;
  std::vector<int> random_buff;
  StageDataScript::ENV env_kind = StageDataScript::NONE;
  // Factor on the values that the weather reduces, by the party's grade.
  std::array<float, STAGE_RANK.size() + 1> env_value{};

  bool isPlain() const { return stage_kind == NORMAL || stage_kind == RANDOM; }
  bool isBossStage() const { return stage_kind == NAMED || stage_kind == BOSS || stage_kind == HIDDEN; }
  bool hasMission() const { return isPlain(); }  // whether there is an extra task
  // The progress at which the stage is conquered: heroes left standing, rounds held (each counts two), or percent of
  // the boss.
  int goal() const;
  int enemyRank(int rank) const;  // 0 if `rank` isn't a grade
  int bossId() const;             // id of the stage's boss; only matters if isBossStage()

  static int CONQUEST_STAGE_MAX() { return int(GET_LIST().size()); }
  // Returns 0 if there is no such stage or grade.
  static int GET_RANK(int id, int rank);

  void read(Cells& row);
};
