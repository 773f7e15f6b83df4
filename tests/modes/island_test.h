// Fixture for a player on the war island, and in its battles.
#pragma once

#include "app/game_master.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "data/player/user_record.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_manager.h"
#include "screen_test.h"

struct IslandTest : ScreenTest {
  static StageResourceManager& hub() { return *battle::hub(); }
  static UserRecord& record() { return *UserRecord::Instance(); }
  static const Units& party() { return battle::heroes()->heros; }
  static StageUnitStatus& status(const GameObject& unit) { return *unit->get<StageUnitStatus>(); }
  // Deals twice the damage needed, as the unit may be healed at the same moment.
  static void strikeDown(const GameObject& unit) {
    StageAnimationHandler::sendCommandDoDamageEvent(unit, {.attacker = party()[0], .damage = 2 * status(unit).curHp});
  }

  void enterIsland(const Preparation& preparation = {}) {
    enterLobby(prepared::rich() + prepared::heroesAt(25, 10) + preparation);
    go("WarIsland/Button");
  }

  [[nodiscard]] bool playUntil(const std::function<bool()>& condition) { return app->runUntil(condition, 700); }

  void awaitLoading() {
    const engine::Ref<GameMaster> master = GameMaster::Instance();
    ASSERT_TRUE(playUntil([&] { return !master->isLoadingComplete; }));
    ASSERT_TRUE(playUntil([&] { return master->isLoadingComplete; }));
  }
  void awaitFight() {
    awaitLoading();
    ASSERT_TRUE(playUntil([] { return hub().gameTimeManager->IsBattleStart(); }));
  }
  // Also confirms the question about the price, if it appears.
  void startBattle() {
    go("BattleButton", 0);
    ASSERT_TRUE(
        playUntil([] { return !GameMaster::Instance()->isLoadingComplete || engine::press("YesButton").empty(); }));
    awaitFight();
  }
  void awaitResult() {
    ASSERT_TRUE(playUntil([] { return hub().ResultUIManager->object().active(); }));
    wait(1);
  }
  void returnToIsland() {
    GameMaster::Instance()->ToWarIslandSelection();
    awaitLoading();
    wait(2);
  }
};
