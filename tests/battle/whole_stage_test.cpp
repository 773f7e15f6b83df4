#include <unordered_map>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/game_time_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "battle_test.h"
#include "data/player/hero_data.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/scene/clock.h"

using namespace engine;

namespace {

constexpr float longestRest = 4;  // seconds; slow attackers that are blocked rest for more than three

// Records units that neither attack nor move, although they could and there are enemies.
class IdleWatch {
 public:
  void look() {
    const StageUnitController& units = *BattleTest::hub().unitController;
    Units blue, red;
    units.GetBlueTeamTarget({}, true, false, blue);
    units.GetRedTeamTarget({}, true, false, red);
    const bool isFight = !blue.empty() && !red.empty() && !BattleTest::controller().isEvent;
    for (const Units* team : {&blue, &red})
      for (const GameObject& unit : *team) lookAt(unit, isFight);
    std::erase_if(rests, [](const auto& entry) { return entry.second.frame != gameClock().frame; });
  }

  std::string idlers;

 private:
  struct Rest {
    Vec3 place{0};
    float seconds = 0;
    std::uint64_t frame = 0;
  };

  void lookAt(const GameObject& unit, bool isFight) {
    const StageAIHandler& ai = *StageAIHandler::of(unit);
    const StageAnimationHandler& actions = *ai.aniHandler;
    const bool isBusy = actions.CheckPlayingAttackAndSkill() || actions.isDebuffMove() || actions.IsPlayKnock();
    const bool seesNobody = !ai.GetMostFarTarget();  // all enemies may be hidden
    Rest& rest = rests[unit.slot()];
    if (!isFight || isBusy || seesNobody || distance(rest.place, unit->position()) > 0.5f) rest = {unit->position()};
    rest.frame = gameClock().frame;
    if ((rest.seconds += gameClock().frameTime) < longestRest) return;
    idlers += format("{0} in state {1} at {2} s\n", unit->name, int(actions.GetNowState()),
                     BattleTest::hub().gameTimeManager->GetTime());
    rest.seconds = -1000;
  }

  std::unordered_map<std::uint32_t, Rest> rests;
};

struct WholeStageTest : BattleTest, testing::WithParamInterface<int> {};

}  // namespace

// Each seed draws five heroes, their skills and their formation, and a part of a stage.
TEST_P(WholeStageTest, BattleEndsWithoutIdleUnits) {
  const int seed = GetParam();
  seedRandom(std::uint64_t(seed));
  master->Seed = std::to_string(seed);
  std::vector<int> heroes{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  shuffle(heroes);
  const int stage = 1 + seed * 4 % 15;
  const int part = randomInt(1, StageDataScript::GET(stage)->SubStageCount + 1);
  setLineup(heroes, 14 + stage, randomInt(0, 3));
  for (const int id : heroes) HeroData::GET(id)->AdditionalSkillIndex = randomInt(0, 2);
  SCOPED_TRACE(format("stage {0}-{1}", stage, part));

  startStage(stage, part);
  IdleWatch watch;
  EXPECT_TRUE(playUntil([&] {
    watch.look();
    return controller().isOver;
  }));
  EXPECT_GT(hub().gameTimeManager->GetRemainTime(), 0);
  EXPECT_EQ(watch.idlers, "");
  EXPECT_EQ(log.all(), "");
}

INSTANTIATE_TEST_SUITE_P(Seeds, WholeStageTest, testing::Range(0, 12));
