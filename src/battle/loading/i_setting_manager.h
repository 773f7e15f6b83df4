// What the set-up of a map asks of the mode that is played.
#pragma once

#include <string>
#include <vector>

#include "battle/loading/map_json_manager.h"
#include "core/base/game_object.h"
#include "engine/scene/sequence.h"

class MapSettingManager;

class ISettingManager {
 public:
  using Placements = std::vector<PlacementUnitData>;

  virtual ~ISettingManager() = default;

  // Keeps the manager and prepares the mode, before the title bar is set up.
  virtual void Init(const engine::Ref<MapSettingManager>& setUp) = 0;
  virtual std::string GetMapFileName() const = 0;  // without "map/"
  virtual engine::Sequence Loading() = 0;          // ends by sending both teams
  virtual void PreadingEventActor() = 0;           // after that
  virtual void SettingRedTeam() = 0;               // both teams are known: has the map loaded
  virtual void AddPlayController(const GameObject& parent) = 0;

  // These two run side by side, and commands address units by the order of their making. So they wait for a fixed
  // number of frames and nothing else, or a replay would mean other units.
  virtual engine::Sequence LoadingActor(PlacementUnitData record, int nextWave) = 0;
  virtual engine::Sequence LoadingInteraction(MapJsonManager::InteractionSpotLocationData spot, int id,
                                              int nextWave) = 0;

  // The units of a wave for which the map has none.
  virtual Placements GetDoDataList(const Placements& list, int nextWave) = 0;
  // From the centre of the side's formation.
  virtual engine::Vec3 GetHeroPosition(int gridId, bool isBlue, bool isCorrection) const = 0;
  virtual engine::Quat GetHeroRotation() const = 0;  // of the blue side
  virtual int startWave() const { return 0; }        // a run may begin later than with its first one
  // Whether the waves after this one are left for later.
  virtual bool IsSetPlaceEnd(int /*count*/) const { return false; }

 protected:
  engine::Ref<MapSettingManager> manager;
};
