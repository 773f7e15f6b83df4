// Who is in a battle: the two teams, the order in which the player's units fell, and what stands about on neither side.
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
  Units blueDie;           // in the order of falling
  Units others;
  GameObject boss;

  void AddBlueTeam(const GameObject& go, bool isSummon, bool isLinkUnit, int wave);
  void AddRedTeam(const GameObject& go, bool isSummon, bool isLinkUnit, int wave);
  void RemoveDieUnit(const GameObject& go);  // a summon boss takes its parts with it
  void addBlueDie(const GameObject& go);
  void removeBlueDie(const GameObject& go);
  GameObject getBlueLastDie() const { return blueDie.empty() ? nullptr : blueDie.back(); }

  // These add to the list.
  void GetBlueTeam(bool isIncludeSummon, Units& found) const;  // the active ones
  void GetRedTeam(bool isIncludeSummon, Units& found) const;
  Units& getAll(bool isIncludeSummon, Units& found) const;
  void GetBlueTeamPassiveTarget(bool isIncludeSummon, Units& found) const;  // the living ones, on the field or not
  void GetRedTeamPassiveTarget(bool isIncludeSummon, Units& found) const;
  void GetBlueTeamTarget(const GameObject& attacker, bool isIncludeSummon, bool isIncludeHide, Units& found) const;
  void GetRedTeamTarget(const GameObject& attacker, bool isIncludeSummon, bool isIncludeHide, Units& found) const;
  void GetRedTeamWaveStart(Units& found) const;  // of this wave, dead or alive
  void getNextMobs(Units& found) const;          // of this wave, alive

  // These clear it first.
  Units& getInvisibleMobs(Units& found, bool isOnlyPreloading) const;  // who has yet to enter
  void getAllInCameraOut(Units& found) const;                          // whom the camera keeps in view
  void GetLineOutMobs(Units& found) const;
  void GetAutoSkillMobs(Units& found) const;
  void GetRemainObjects(Units& found) const;
  Units& GetMoveUnits(Units& found) const;  // who walks on to the next section
  // What that unit can smash; the list holds until the next call.
  const Units& getTargetBoxs(const GameObject& go);

  bool isExistBoss() const;   // while the view scrolls: in the wave that comes
  bool getBossCount() const;  // whether one is left, in this wave
  void setActiveBoss() const;
  bool getMobsExceptObjCount() const;  // whether monsters are left to fight
  bool IsExistSupplyBox() const;
  bool IsBlueTeamAllDeath() const;
  bool IsRedTeamAllDeath() const;

  GameObject GetLinkUnit() const;
  GameObject GetSuperMonster() const;
  GameObject findUnit(int unitId) const;
  // Null when it is in no team; holds until a unit joins or is removed.
  BattleUnit* FindBattleUnit(const GameObject& go);
  bool IsBlueTeam(const GameObject& go, bool includeNPC) const;
  bool IsRedTeam(const GameObject& go) const;

  void AddFence(const GameObject& go, int groupId);
  GameObject GetFence(const GameObject& mob) const;
  bool IsSpecialMoveTool(const GameObject& go) const;  // a red unit stands at its place
  GameObject GetSpecialMoveTool(const GameObject& go) const;

 private:
  Units list;
  std::map<int, FenceSet> fenceSets;
};
