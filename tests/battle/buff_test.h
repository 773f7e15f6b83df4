// Fixture for tests of buffs: an open field, and functions that add rows to the buff table.
#pragma once

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "battle_test.h"
#include "core/base/game_object.h"
#include "data/tables/buff_kind.h"
#include "engine/ui/text.h"

struct BuffTest : BattleTest {
  using enum Unit::BUFF_KIND;
  enum Who {
    marenId = 1,
    tobinId = 2,
    odaId = 3,
    CORVIN = 4,
    thessaId = 5,
    vixId = 6,
    BORRO = 7,
    quillId = 9,
    BASTION = 10,
    blotId = 101,
    barrelId = 9301
  };

  struct Row {
    Unit::BUFF_KIND kind;
    float value = 0;
    float value2 = 0;
    float timer = 60;
    Unit::BUFF_SORT sort = Unit::BUFF_SORT::BUFF;
    Unit::BUFF_POSITION position = Unit::BUFF_POSITION::TARGET_RANDOM;
  };

  BuffTest() { openField(); }
  ~BuffTest() override { EXPECT_EQ(log.count(""), complaints) << log.all(); }

  // Adds a row to the buff table, and returns its id.
  int write(const Row& row) {
    table += std::to_string(++lastId) + "," + std::to_string(int(row.sort)) + "," + std::to_string(int(row.kind)) +
             ",0," + std::to_string(row.value) + "," + std::to_string(row.value2) + "," + std::to_string(row.timer) +
             "," + std::to_string(int(row.position)) + ",0,0,0\n";
    content->add("buff", table);
    EXPECT_TRUE(BuffScript::INIT());
    return lastId;
  }
  void put(const GameObject& unit, const Row& row, const GameObject& attacker = {}) {
    buffs(unit).addActiveBuff(write(row), attacker);
  }
  // Gives a buff as a passive skill of `giver` would.
  void give(const GameObject& giver, const Row& row, HeroSkill::TARGET target = HeroSkill::TARGET::SELF) {
    const int id = write(row);
    hub().buffmanager->addPassiveBuff(giver, BuffScript::GET(id), target, IBuff::BUFF_ADD_TYPE::PASSIVE, id, 0, true,
                                      false);
  }
  GameObject stand(int who, Team team) {
    return place(who, team, {team == BLUE ? 9.f : 14.f, 0, 3 + 2 * float(standing[team]++)}, NO_AI, 10);
  }
  static void hit(const GameObject& unit, int damage, const GameObject& attacker = {}) {
    StageAnimationHandler::sendCommandDoDamageEvent(unit, {.attacker = attacker, .damage = damage});
  }
  static void kill(const GameObject& unit, const GameObject& attacker = {}) { hit(unit, status(unit).curHp, attacker); }

  static StageAIHandler& ai(const GameObject& unit) { return *unit->get<StageAIHandler>(); }
  static StageBuffHandler& buffs(const GameObject& unit) { return *ai(unit).buffHandler; }
  static StageUnitStatus& status(const GameObject& unit) { return *ai(unit).status; }
  static StageAnimationHandler& actions(const GameObject& unit) { return *ai(unit).aniHandler; }
  static HeroBattleData& numbers(const GameObject& unit) { return *ai(unit).battleData; }

  std::vector<std::string> floating() const {
    std::vector<std::string> texts;
    for (const engine::Ref<engine::Text>& text : hub().BuffTextUI->getAllInChildren<engine::Text>())
      texts.push_back(text->text());
    return texts;
  }

  int complaints = 0;  // number of log lines that are expected in the end

 private:
  std::string table = Resources::Load<engine::TextAsset>("buff")->text;
  int lastId = 8000;
  std::array<int, 2> standing{};
};
