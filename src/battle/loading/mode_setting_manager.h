// What the set-ups of all modes share. A mode names its map, sends its teams, lays out its heroes, adds its play
// controller, and says at which rank the map's units come.
#pragma once

#include <memory>

#include "battle/loading/i_setting_manager.h"
#include "data/player/lineup_manager.h"
#include "net/services/firebase_manager.h"

class StageUnitScript;

class ModeSettingManager : public ISettingManager {
 public:
  void Init(const engine::Ref<MapSettingManager>& setUp) override { manager = setUp; }
  void PreadingEventActor() override {}
  void SettingRedTeam() override;
  engine::Sequence LoadingActor(PlacementUnitData record, int nextWave) override;
  engine::Sequence LoadingInteraction(MapJsonManager::InteractionSpotLocationData spot, int id, int nextWave) override;
  Placements GetDoDataList(const Placements& list, int) override { return list; }
  // The grid of the war island's arenas, where the party faces +z.
  engine::Vec3 GetHeroPosition(int gridId, bool isBlue, bool isCorrection) const override;
  engine::Quat GetHeroRotation() const override { return engine::fromEuler(0, 0, 0); }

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
};
