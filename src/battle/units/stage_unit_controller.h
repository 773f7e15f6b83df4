// The units of a battle: the two teams, the player's fallen heroes who can be revived, and objects that belong to
// neither side.
#pragma once

#include <map>
#include <vector>

#include "battle/units/battle_unit.h"
#include "core/base/game_object.h"

class StageUnitController : public engine::Component {
  COMPONENT(StageUnitController, engine::Component)
  using Team = std::vector<BattleUnit>;

  // Monsters that wait until their fence falls.
  struct FenceSet {
    GameObject fence;
    Units mobs;
  };

  Team blueTeam, redTeam;  // in the order of joining; the dead stay until they are removed
  Units blueDie;           // heroes who can be revived, in the order of their deaths
  Units others;
  GameObject boss;

  void AddBlueTeam(const GameObject& go, bool isSummon, bool isLinkUnit, int wave);
  void AddRedTeam(const GameObject& go, bool isSummon, bool isLinkUnit, int wave);
  void RemoveDieUnit(const GameObject& go);  // also removes the parts of a raid's boss
  void addBlueDie(const GameObject& go);
  void removeBlueDie(const GameObject& go);
  GameObject getBlueLastDie() const { return blueDie.empty() ? nullptr : blueDie.back(); }

  // These append to the list.
  void GetBlueTeam(bool isIncludeSummon, Units& found) const;  // active units
  void GetRedTeam(bool isIncludeSummon, Units& found) const;
  Units& getAll(bool isIncludeSummon, Units& found) const;
  void GetBlueTeamPassiveTarget(bool isIncludeSummon, Units& found) const;  // living units, on the field or not
  void GetRedTeamPassiveTarget(bool isIncludeSummon, Units& found) const;
  void GetBlueTeamTarget(const GameObject& attacker, bool isIncludeSummon, bool isIncludeHide, Units& found) const;
  void GetRedTeamTarget(const GameObject& attacker, bool isIncludeSummon, bool isIncludeHide, Units& found) const;
  void GetRedTeamWaveStart(Units& found) const;  // all red units of the current wave, dead or alive
  void getNextMobs(Units& found) const;          // living red units of the current wave

  // These clear the list first.
  // Units that enter with the current wave; with `isOnlyPreloading`, those of the next wave that are on the
  // field before it begins. Bosses are only included in a defence.
  Units& getInvisibleMobs(Units& found, bool isOnlyPreloading) const;
  void getAllInCameraOut(Units& found) const;  // units that the camera keeps in view
  void GetLineOutMobs(Units& found) const;
  void GetAutoSkillMobs(Units& found) const;
  void GetRemainObjects(Units& found) const;
  Units& GetMoveUnits(Units& found) const;  // units that walk on to the next section; without the link unit
  // Objects that the unit can destroy. The list is valid until the next call.
  const Units& getTargetBoxs(const GameObject& go);

  bool isExistBoss() const;   // in the current wave; while scrolling, in the next one
  bool getBossCount() const;  // whether a boss is left in the current wave
  void setActiveBoss() const;
  bool getMobsExceptObjCount() const;  // whether monsters are left to fight
  bool IsExistSupplyBox() const;
  bool IsBlueTeamAllDeath() const;
  bool IsRedTeamAllDeath() const;

  GameObject GetLinkUnit() const;
  GameObject GetSuperMonster() const;
  GameObject findUnit(int unitId) const;
  // Returns nullptr if the object is in no team. The pointer is valid until a unit joins or is removed.
  BattleUnit* FindBattleUnit(const GameObject& go);
  bool IsBlueTeam(const GameObject& go, bool includeNPC) const;
  bool IsRedTeam(const GameObject& go) const;

  void AddFence(const GameObject& go, int groupId);
  GameObject GetFence(const GameObject& mob) const;
  bool IsSpecialMoveTool(const GameObject& go) const;  // whether a red unit stands at the same place
  GameObject GetSpecialMoveTool(const GameObject& go) const;

 private:
  Units list;
  std::map<int, FenceSet> fenceSets;
};
