// What the set-up of a map asks of the mode that is played. A mode names its map, sends its teams, lays out its heroes,
// adds its play controller, and says at which rank the map's units come.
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
  virtual engine::Sequence Loading() = 0;          // ends by sending both teams
  virtual void PreadingEventActor() {}             // after that
  virtual void SettingRedTeam();                   // both teams are known: has the map loaded
  virtual void AddPlayController(const GameObject& parent) = 0;
  // These two run side by side, and commands address units by the order of their making. So they wait for a fixed
  // number of frames and nothing else, or a replay would mean other units.
  engine::Sequence LoadingActor(PlacementUnitData record, int nextWave);
  engine::Sequence LoadingInteraction(MapJsonManager::InteractionSpotLocationData spot, int id, int nextWave);
  // The units of a wave for which the map has none.
  virtual Placements GetDoDataList(const Placements& list, int /*nextWave*/) { return list; }
  // From the centre of the side's formation; and how the blue side faces. Usually the grid of the war island's arenas,
  // where that is +z.
  virtual engine::Vec3 GetHeroPosition(int gridId, bool isBlue, bool isCorrection) const;
  virtual engine::Quat GetHeroRotation() const { return engine::fromEuler(0, 0, 0); }
  virtual int startWave() const { return 0; }  // a run may begin later than with its first one
  // Whether the waves after this one are left for later.
  virtual bool IsSetPlaceEnd(int /*count*/) const { return false; }

 protected:
  static constexpr int gridColumns = 5;

  virtual int unitRank(const StageUnitScript& unit, int wave) const;  // its own level
  virtual int interactionRank(const StageUnitScript& unit) const { return unitRank(unit, 1); }
  // A unit of the map stands and has all it needs. A boss is the battle's boss by now.
  virtual void onPlaced(const StageUnitScript&, const GameObject&) {}

  // The map is read at once. Only players have a red team; the other modes' enemies come with the map.
  void sendTeams(const LineupManager::Heroes& blue, const LineupManager::Heroes& red = {}) const;
  static void tellAnalytics(FirebaseAnalytics::Category category, const LineupManager::Heroes& lineup);
  // All of a Loading that has nothing else to do.
  engine::Sequence sendLineup(LineupManager::KIND kind, bool completed, FirebaseAnalytics::Category category) const;

  // The cross needs a little more room at its four ends: x along its rows, z from row to row.
  static engine::Vec3 crossCorrection(int gridId);

  engine::Ref<MapSettingManager> manager;
};
