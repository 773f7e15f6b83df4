// The battle for a conquest's control point: a short defence with the waves of rounds 6 to 10 at the party's grade,
// without stories and without reports after each round.
#pragma once

#include "modes/war_island/defence/defence_factory_manager.h"
#include "modes/war_island/defence/defence_play_controller.h"

class ConquestDefenceFactoryManager : public DefenceFactoryManager {
 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
};

class ConquestDefenceSettingManager : public DefenceSettingManager {
 public:
  engine::Sequence Loading() override;
  void AddPlayController(const GameObject& parent) override;
  int startWave() const override { return 0; }

 protected:
  int tableRound(int wave) const override;
  int unitRank(const StageUnitScript&, int) const override;
};

class ConquestDefencePlayController : public DefencePlayController {
  COMPONENT(ConquestDefencePlayController, DefencePlayController)

  void init() override;

 protected:
  int waveCount() const override { return 13; }  // four rounds of three waves, and the boss
  engine::Sequence playDefenceStartEvent() override;
  std::vector<int> storiesOf(int) const override { return {}; }
  engine::Sequence reportRound(bool) override;
  void SetResult(bool isWin) override;
};
