// The stages of the world map. Each has a number of parts, and then nine levels of challenge.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "data/tables/unit.h"
#include "engine/base/math.h"

class ItemScript;
class ModScript;
class SprayScript;
class StageUnitScript;

class StageDataScript : public Table<StageDataScript> {
 public:
  enum KIND : int { ADVENTURE = 0, SURVIVAL = 1 };
  enum ENV : int { NONE = 0, HOT = 1, RAIN = 2, SNOW = 3, FOG = 4, DUST = 5, MAGNETIC = 6, ALL = 7 };
  static constexpr int CHALLENGE_MAX = 9;

  int ID = 0;
  std::string Name;
  std::string Tip;
  int BossName = 0;  // the unit whose name is told
  std::string BossDesc;
  int Hero = 0;    // the recommended one
  int HeroID = 0;  // the unit that leads the enemies
  // By level, 0 for the stage itself: two ranks, "10;20".
  std::array<std::string, CHALLENGE_MAX + 1> ChallengeValue;
  KIND Kind = ADVENTURE;
  int LinkUnit = 0;  // 0: none
  int SubStageCount = 0;
  ENV Env = NONE;                             // of the challenges
  std::array<float, CHALLENGE_MAX> EnvValue;  // how strong it is, by level from 1 on

  // Of the linked unit, else of the one that leads the enemies.
  engine::Ref<engine::Sprite> GetHeroImage() const;
  Unit::RACE GetRace() const;
  engine::Ref<engine::Sprite> GetEnvImage() const;

  // What drops here. The tables of items, mods and sprays add it while they are loaded.
  const std::vector<int>& GetDropItem() const { return dropItems; }
  const std::vector<int>& GetDropMod() const { return dropMods; }
  const TableRow<SprayScript>& GetDropSpray() const { return dropSpray; }
  engine::Color GetDropSprayColor() const;  // white when there is none
  void AddDropItem(const TableRow<ItemScript>& item) const;
  void AddDropMod(const TableRow<ModScript>& mod) const;
  void AddDropSpray(const TableRow<SprayScript>& spray) const;  // a stage has no more than one

  // Tells each stage what drops there.
  template <class Script>
  static void AddDrops(const std::vector<TableRow<Script>>& things,
                       void (StageDataScript::*add)(const TableRow<Script>&) const) {
    for (const TableRow<Script>& thing : things)
      for (const int id : thing->Drop.StageID)
        if (const TableRow<StageDataScript> stage = GET(id)) (stage.get()->*add)(thing);
  }

  void read(Cells& row);

 private:
  TableRow<StageUnitScript> shownUnit() const;

  mutable std::vector<int> dropItems, dropMods;
  mutable TableRow<SprayScript> dropSpray;
};
