// Creates a raid: the boss on its map with its weather, a limit of five minutes, and a supply box each minute.
#pragma once

#include "battle/loading/factory_manager.h"
#include "battle/loading/i_setting_manager.h"

class SummonFactoryManager : public FactoryManager {
 public:
  void Init(const GameObject& parent) override;

 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
  void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const override;
};

class SummonSettingManager : public ISettingManager {
 public:
  // `rank`: for all units of the map.
  SummonSettingManager(int boss, int rank) : boss_(boss), rank_(rank) {}

  void Init(const engine::Ref<MapSettingManager>& setUp) override;
  std::string GetMapFileName() const override { return "war_summon-" + bossModel(); }
  engine::Sequence Loading() override;
  void AddPlayController(const GameObject& parent) override;

 protected:
  int unitRank(const StageUnitScript&, int) const override { return rank_; }
  void onPlaced(const StageUnitScript& row, const GameObject& unit) override;

 private:
  std::string bossModel() const;

  const int boss_, rank_;
};
