// What the set-up of a battle (MapSettingManager) needs from its mode. A mode names its map, sends its teams, places
// its heroes, adds its play controller, and says which rank the map's units have.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/loading/map_json_manager.h"
#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"
#include "engine/scene/sequence.h"
#include "services/firebase_manager.h"

class MapSettingManager;
class StageUnitScript;

class ISettingManager {
 public:
  using Placements = std::vector<PlacementUnitData>;

  virtual ~ISettingManager() = default;
  // Keeps the manager and prepares the mode, before the title bar is set up.
  virtual void Init(const engine::Ref<MapSettingManager>& setUp) { manager = setUp; }
  virtual std::string GetMapFileName() const = 0;  // without "map/"
  virtual engine::Sequence Loading() = 0;          // ends by sending both teams as commands (see sendTeams)
  virtual void PreadingEventActor() {}             // called after Loading
  virtual void SettingRedTeam();                   // called when both teams are known: loads the map
  virtual void AddPlayController(const GameObject& parent) = 0;
  // These two run at the same time, and commands refer to units by the order of their creation. So both may only wait
  // for a fixed number of frames; otherwise a replay would address the wrong units.
  engine::Sequence LoadingActor(PlacementUnitData record, int nextWave);
  engine::Sequence LoadingInteraction(MapJsonManager::InteractionSpotLocationData spot, int id, int nextWave);
  // Returns the units of a wave for which the map has none.
  virtual Placements GetDoDataList(const Placements& list, int /*nextWave*/) { return list; }
  // Return a hero's place, relative to the centre of its side's formation, and the direction that the blue side faces.
  // The defaults are for the war island's arenas, where that is +z.
  virtual engine::Vec3 GetHeroPosition(int gridId, bool isBlue, bool isCorrection) const;
  virtual engine::Quat GetHeroRotation() const { return engine::fromEuler(0, 0, 0); }
  virtual int startWave() const { return 0; }  // a run may begin with a later wave
  // Whether the waves after this one are placed later.
  virtual bool IsSetPlaceEnd(int /*count*/) const { return false; }

 protected:
  static constexpr int gridColumns = 5;

  virtual int unitRank(const StageUnitScript& unit, int wave) const;  // by default the level in the unit's row
  virtual int interactionRank(const StageUnitScript& unit) const { return unitRank(unit, 1); }
  // Called when a unit of the map is complete. A boss is already set as StageUnitController::boss.
  virtual void onPlaced(const StageUnitScript&, const GameObject&) {}

  // Sends both teams as commands; the one for the red team makes MapSettingManager load the map at once. Only a duel
  // has a red team; in other modes the enemies come with the map.
  void sendTeams(const LineupManager::Heroes& blue, const LineupManager::Heroes& red = {}) const;
  static void tellAnalytics(FirebaseAnalytics::Category category, const LineupManager::Heroes& lineup);
  // Implements Loading for modes that have nothing else to load.
  engine::Sequence sendLineup(LineupManager::KIND kind, bool completed, FirebaseAnalytics::Category category) const;

  // Correction for the cross formation, which needs a little more space at its four ends: x along its rows, z from row
  // to row.
  static engine::Vec3 crossCorrection(int gridId);

  engine::Ref<MapSettingManager> manager;
};
