// Creates the units of a battle from heroes and from the records of a map: their objects below "map", with all
// components, a command id and a team. If a unit has no row or no model, each function returns nullptr and leaves
// nothing behind.
#pragma once

#include <array>
#include <string>

#include "core/base/game_object.h"
#include "data/tables/unit.h"

class HeroData;
class StageResourceManager;
class SummonPartInfo;
struct PlacementUnitData;

class PlacementManager : public engine::Component {
  COMPONENT(PlacementManager, engine::Component)
  using Hero = engine::SharedRef<HeroData>;
  using HeroVecs = std::array<engine::Vec3, 5>;

  GameObject map;  // stays at the origin, so places on it are places in the world
  FIELDS(map)

  // Places a hero on a cell of the formation. Without a hero the slot stays empty.
  GameObject InitHeroObject(const Hero& herodata, bool isBlue, int index, engine::Vec3 position, engine::Quat rotation);
  GameObject InitNPC(const Hero& herodata, const PlacementUnitData& placement);
  // Places any other unit of a map; at rank 0 if `herodata` is nullptr.
  GameObject InitMobObject(const PlacementUnitData& placement, int nextWave, Hero herodata);
  // Places a unit that a buff has summoned. `owner` has the buff, `attacker` has given it. The summon fights on the
  // attacker's side, also if `owner` is on the other.
  GameObject InitSummonObject(int id, engine::Vec3 position, engine::Quat rotation, const GameObject& owner,
                              const GameObject& attacker);
  GameObject InitInteraction(const Hero& herodata, engine::Vec3 position, int nextWave);

  // Places of the blue formation and of the NPC. The play controller moves them on from section to section.
  HeroVecs& GetHeroVecs() { return vecs; }
  engine::Vec3 linkVec{0};

  static std::string getPrefabName(const HeroData& herodata);  // "maren", or "maren_1" in a skin
  static void setSpray(const GameObject& unit, const HeroData& herodata);

 private:
  GameObject SetComponents(const Hero& herodata, bool isBlue) const;
  void SetTagAndNav(const GameObject& unit, Unit::KIND kind, bool isStatueType = false) const;
  void SetAppearDirection(const GameObject& unit, const PlacementUnitData& placement) const;
  void SetHero(const GameObject& unit, bool isBlue, int index) const;
  void SetHeroVecs(engine::Vec3 position, int count);
  void leaveSlotEmpty(bool isBlue) const;
  void putOnMap(const GameObject& unit, const PlacementUnitData& placement, bool isStatueType = false) const;
  GameObject InitSuperMonsterObject(const PlacementUnitData& placement, int nextWave, const Hero& herodata);
  GameObject InitSuperMonsterPart(int index, const GameObject& part, const PlacementUnitData& placement, int nextWave,
                                  const SummonPartInfo& info, const GameObject& core) const;
  StageResourceManager& manager() const;

  HeroVecs vecs{};
};
