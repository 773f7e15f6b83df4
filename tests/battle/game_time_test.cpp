/*
 * Checks how the time scales wanted for several reasons combine, and how slow motion and the
 * interval timer keep to the clocks. Frames are run through the app, so real and game time advance
 * as in a battle.
 */
#include "battle/fx/game_time_manager.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "game_test.h"

using namespace engine;

namespace {

class GameTimeTest : public GameTest {
 protected:
  const Ref<GameTimeManager> time = create("Manager")->add<GameTimeManager>();
};

TEST_F(GameTimeTest, SlowestTimeScaleApplies) {
  using enum GameTimeManager::TIME_TYPE;
  // The rows build on each other. Switching DEATH off leaves 0.05, because BOSS_TIME, still on,
  // asks for the same; only without it does INTERACTION's 0.66 return.
  const std::tuple<GameTimeManager::TIME_TYPE, bool, float> steps[] = {
      {INTERACTION, true, 0.66f}, {DEATH, true, 0.05f},   {CHAIN_ATTACK, true, 0.001f}, {PAUSE, true, 0},
      {BOSS_TIME, true, 0},       {PAUSE, false, 0.001f}, {CHAIN_ATTACK, false, 0.05f}, {DEATH, false, 0.05f},
      {BOSS_TIME, false, 0.66f},  {DEFAULT, true, 0.66f}, {INTERACTION, false, 1}};
  for (const auto& [type, isOn, scale] : steps) {
    time->SetTimeType(type, isOn);
    EXPECT_EQ(time->GetTimeScale(), scale) << type << " " << isOn;
  }
  EXPECT_TRUE(time->IsDefaultTimeScale());
}

TEST_F(GameTimeTest, OverlappingSlowMotionsEndTogether) {
  const double begun = gameClock().realTime;
  time->playSlowCamera(0.05f);
  app->runFor(0.01f);
  time->playSlowCamera(0.05f);
  ASSERT_TRUE(app->runUntil([this] { return time->IsDefaultTimeScale(); }, 5));
  // Measured in real time, since game time is slowed. The second call must not add another second.
  EXPECT_NEAR(gameClock().realTime - begun, 1, 0.05);
}

TEST_F(GameTimeTest, LeftBattleReleasesTimeScale) {
  time->playSlowCamera(0.05f);
  time->SetTimeType(GameTimeManager::PAUSE, true);
  time->object().setActive(false);
  // Set after the manager is inactive: a manager still applying its pause would overwrite the 1.
  setTimeScale(1);
  app->runFor(1);
  EXPECT_EQ(gameClock().timeScale, 1);
}

TEST_F(GameTimeTest, CheckTimerFiresOncePerInterval) {
  int rings = 0;
  // In 3.5 seconds the interval of 1 is completed three times; the spare half second absorbs
  // uneven frames.
  for (const double end = gameClock().gameTime + 3.5; gameClock().gameTime < end;) {
    app->frame();
    time->CheckTimer(1, [&rings](bool isDue) { rings += isDue; });
  }
  EXPECT_EQ(rings, 3);
}

}  // namespace
