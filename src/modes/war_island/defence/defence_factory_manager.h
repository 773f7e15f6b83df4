// Creates a defence battle. Its map only has the spots for enemies; the table "defence_wave" says which enemies come in
// a wave.
#pragma once

#include <vector>

#include "battle/loading/factory_manager.h"
#include "battle/loading/i_setting_manager.h"

class DefenceFactoryManager : public FactoryManager {
 public:
  void Init(const GameObject& parent) override;

 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
};

class DefenceSettingManager : public ISettingManager {
 public:
  // Places the units on random spots of the map, and bosses on the boss's spot, facing the centre. Spots are reused if
  // there are too few.
  static Placements getDefenceDoData(const MapJsonManager::SaveFileClass& map, const std::vector<int>& ids, int wave);

  void Init(const engine::Ref<MapSettingManager>& setUp) override;
  std::string GetMapFileName() const override { return "war_defence"; }
  engine::Sequence Loading() override;
  void SettingRedTeam() override;
  void PreadingEventActor() override;
  void AddPlayController(const GameObject& parent) override;
  Placements GetDoDataList(const Placements&, int wave) override;
  int startWave() const override;
  bool IsSetPlaceEnd(int count) const override;  // units are created one round at a time

 protected:
  virtual int tableRound(int wave) const;  // the round whose row in the table has the wave's units
  int unitRank(const StageUnitScript&, int wave) const override;
  int interactionRank(const StageUnitScript&) const override { return 1; }

 private:
  std::vector<int> getDefenceUnitId(int wave) const;
};
