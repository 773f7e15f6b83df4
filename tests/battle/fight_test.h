// Fixture with an open field, and helpers that set its units' values, table rows and buffs.
#pragma once

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle_test.h"
#include "core/base/game_object.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_script.h"

struct FightTest : BattleTest {
  enum Id { marenId = 1, tobinId = 2, odaId = 3, thessaId = 5, ERRATUM = 100, blotId = 101, barrelId = 9301 };

  void SetUp() override { openField(); }
  void TearDown() override { EXPECT_EQ(log.all(), ""); }

  static StageAIHandler& ai(const GameObject& unit) { return *StageAIHandler::of(unit); }
  static StageAnimationHandler& actions(const GameObject& unit) { return *ai(unit).aniHandler; }
  static StageUnitStatus& status(const GameObject& unit) { return *ai(unit).status; }
  static HeroBattleData& numbers(const GameObject& unit) { return *ai(unit).battleData; }
  static HeroData& hero(const GameObject& unit) { return *status(unit).herodata; }
  static ActorState state(const GameObject& unit) { return actions(unit).GetNowState(); }
  // The row may be changed, because each test reloads the tables.
  static StageUnitScript& row(int id) { return const_cast<StageUnitScript&>(*StageUnitScript::GET(id)); }

  // Places a unit without AI that has very many hit points.
  GameObject dummy(engine::Vec3 position, Team team = RED, int id = blotId) {
    const GameObject unit = place(id, team, position, NO_AI);
    setHp(unit, 100000, 100000);
    return unit;
  }
  static void setHp(const GameObject& unit, int now, int most) {
    hero(unit).Hp = float(most);
    hero(unit).Regen = 0;
    status(unit).SetHP(now);
  }
  // Adds a buff that lasts until the test ends. Overwrites a row of the buffs that mods give.
  void give(const GameObject& unit, Unit::BUFF_KIND kind, float value, float value2 = 0) {
    while (!BuffScript::GET(++lastBuff)) continue;
    auto& buff = const_cast<BuffScript&>(*BuffScript::GET(lastBuff));
    buff.Kind = kind;
    buff.Value = value;
    buff.Value2 = value2;
    buff.Timer = 1000;
    ai(unit).buffHandler->addActiveBuff(buff.ID, unit);
  }

  int lastBuff = 1100;
};
