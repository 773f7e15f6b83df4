// Sets up a stage of the world campaign, or one of its challenges.
#pragma once

#include "battle/setup/loading/i_setting_manager.h"
#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

class WorldSettingManager : public ISettingManager {
 public:
  void Init(const engine::Ref<MapSettingManager>& setUp) override;
  std::string GetMapFileName() const override;
  engine::Sequence Loading() override;
  void PreadingEventActor() override {}
  void SettingRedTeam() override;
  void AddPlayController(const GameObject& parent) override;
  engine::Sequence LoadingActor(PlacementUnitData record, int nextWave) override;
  engine::Sequence LoadingInteraction(MapJsonManager::InteractionSpotLocationData spot, int id, int nextWave) override;
  Placements GetDoDataList(const Placements& list, int) override { return list; }
  engine::Vec3 GetHeroPosition(int gridId, bool isBlue, bool isCorrection) const override;
  engine::Quat GetHeroRotation() const override { return engine::fromEuler(0, 90, 0); }

 protected:
  // These heroes against no others.
  void sendTeams(const LineupManager::Heroes& lineup) const;
};
