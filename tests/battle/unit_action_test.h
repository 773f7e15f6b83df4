// Fixture with an open field, a hero and a monster without AI, and a helper that adds any buff to them.
#pragma once

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle_test.h"
#include "data/tables/buff_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/files.h"
#include "engine/physics/collider.h"

// Tests derive from this to act on two fighters 4 apart on the same line. Neither has an AI, so
// they do only what the test tells them.
struct UnitActionTest : BattleTest {
  using Fighter = engine::Ref<StageAnimationHandler>;
  static constexpr int marenId = 1, tobinId = 2, blotId = 101, barrelId = 9301, supplyBox = 9305, blackBars = 9311;

  void SetUp() override {
    openField();
    hero = put(marenId, BLUE, {8, 0, 7});
    monster = put(blotId, RED, {12, 0, 7});
  }
  // Anything logged during a test makes it fail here. A derived fixture that overrides this must
  // repeat the check.
  void TearDown() override { EXPECT_EQ(log.all(), ""); }

  Fighter put(int unitId, Team team, engine::Vec3 position) {
    return place(unitId, team, position, NO_AI)->get<StageAnimationHandler>();
  }

  // Adds a buff, ignoring all resistance.
  void give(const Fighter& unit, Unit::BUFF_KIND kind, float value, float seconds = 100, const Fighter& from = {},
            float value2 = 0, Unit::BUFF_POSITION position = {}) {
    using std::to_string;
    // Each call takes a new id, from 9001 upwards, so several buffs in one test never share a row.
    const std::string id = to_string(++lastBuff_);
    buffRows_ += id + ",0," + to_string(int(kind)) + ",0," + to_string(value) + "," + to_string(value2) + "," +
                 to_string(seconds) + "," + to_string(int(position)) + ",0,0,0\n";
    // INIT reads the table anew, so the text holds the original rows and all rows added before,
    // not just the latest.
    content->add("buff", buffRows_);
    ASSERT_TRUE(BuffScript::INIT());
    // Without a giver, the unit counts as having given the buff to itself.
    unit->buffHandler->addActiveBuff(lastBuff_, (from ? from : unit)->object(), false, true, true);
  }

  static void hit(const Fighter& victim, const Fighter& attacker, int damage) {
    victim->playDamageEvent(attacker->object(), damage, true);
  }
  static void kill(const Fighter& victim, const Fighter& attacker) { hit(victim, attacker, 1'000'000); }
  static int lost(const Fighter& unit) { return unit->status->GetBaseHP() - unit->status->GetCurrentHP(); }
  static engine::Vec3 placeOf(const Fighter& unit) { return unit->object().position(); }

  bool reaches(const Fighter& unit, ActorState state, float atMostSeconds = 10) {
    return playUntil([&] { return unit->GetNowState() == state; }, atMostSeconds);
  }

  Fighter hero, monster;

 private:
  // Rows are added to this copy only, and the file stays as it is. If it can't be read, value
  // throws and the fixture isn't built.
  std::string buffRows_ = engine::readFile(engine::folders().content / "packages/tables/buff.csv").value();
  int lastBuff_ = 9000;
};
