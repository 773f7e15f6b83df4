// Everything that can stand on a battlefield. So far the table isn't there.
#pragma once

#include <string>

#include "battle/units/unit.h"
#include "core/table.h"
#include "engine/base/ref.h"

namespace engine {
class Sprite;
}

class StageUnitScript {
 public:
  std::string name;
  std::string prefab;       // the model's name, also that of its pictures and sounds
  std::string hero_speech;  // what it says in battle
  int defence_kind = 0;     // 0 miss, 1 leather or cloth, 2 iron, 3 ghost
  Unit::RACE race = Unit::RACE::ALL;

  engine::Ref<engine::Sprite> GetHeroImage(int /*skin_id*/) const { return nullptr; }

  // Of a summon boss.
  int GetSuperMonsterHP(int /*summonRank*/) const { return 0; }

  static TableRow<StageUnitScript> GET(int /*id*/) { return {}; }
};
