// The stages of the world map. Each has a number of parts, followed by nine levels of challenge.
#pragma once

#include <algorithm>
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
  int BossName = 0;  // id of the unit that is shown as the stage's boss
  std::string BossDesc;
  int Hero = 0;    // id of the recommended hero
  int HeroID = 0;  // id of the unit that leads the enemies
  // By level of challenge, with 0 for the stage itself: the lowest and the highest recommended rank, "10;20".
  std::array<std::string, CHALLENGE_MAX + 1> ChallengeValue;
  KIND Kind = ADVENTURE;
  int LinkUnit = 0;  // id of the link unit; 0: none
  int SubStageCount = 0;
  ENV Env = NONE;                             // the weather in challenges
  std::array<float, CHALLENGE_MAX> EnvValue;  // factor for what the weather reduces, by level of challenge from 1

  // A player's progress in a stage, `stage_now`, counts its parts from 1. One more than the number of parts means that
  // the stage is complete, and each further step is a level of its challenge. Level 0 is the stage itself.
  bool isComplete(int progress) const { return progress > SubStageCount; }
  int challengeAt(int progress) const { return std::max(progress - SubStageCount - 1, 0); }
  int progressAt(int challenge) const { return SubStageCount + 1 + challenge; }

  // Picture and race of the link unit, or of the enemies' leader if there is none.
  engine::Ref<engine::Sprite> GetHeroImage() const;
  Unit::RACE GetRace() const;
  engine::Ref<engine::Sprite> GetEnvImage() const;  // picture of the weather

  // Things that can drop in this stage. The tables of items, mods and sprays add them while they are loaded.
  const std::vector<int>& GetDropItem() const { return dropItems; }
  const std::vector<int>& GetDropMod() const { return dropMods; }
  const TableRow<SprayScript>& GetDropSpray() const { return dropSpray; }
  engine::Color GetDropSprayColor() const;  // white if no spray drops
  void AddDropItem(const TableRow<ItemScript>& item) const;
  void AddDropMod(const TableRow<ModScript>& mod) const;
  void AddDropSpray(const TableRow<SprayScript>& spray) const;  // throws a TableError for a second spray

  // Adds each thing to the stages that drop it.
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
