// Fixture for playing against the local server. Battles aren't fought: the tests write their logs.
#pragma once

#include "core/tables/lang.h"
#include "data/player/hero_data.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "modes/campaign/world/world_requests.h"
#include "modes/start_requests.h"
#include "online_test.h"
#include "server/foes.h"
#include "test_clock.h"

// Writes a battle log in which everything happens after one minute (6000 hundredths of a second). Units are named by
// numbers: the heroes 0 to 4, then the enemies in the order in which they enter.
struct Log {
  std::string text;
  int heroes = 0, units = 5;

  static Log ofFiveHeroes() {
    Log log;
    for (const int hero : {1, 2, 3, 5, 7}) log.introduce(hero);
    return log;
  }
  Log& line(int target, int command, const std::string& parameters) {
    text += engine::format("0,6000,{0},{1}&{2}:", target, command, parameters);
    return *this;
  }
  Log& introduce(int hero) { return line(heroes++, 39, engine::format("{0},3,1,0", hero)); }
  Log& meet(int unit) { return line(units++, 39, engine::format("{0},1,0,1", unit)); }
  Log& hit(int damage) { return line(units - 1, 7, engine::format("0,{0},0,1,0", damage)); }
  Log& fall(int target) { return line(target, 11, "null"); }
  Log& beat(int unit, int count = 1) {
    for (int i = 0; i < count; ++i) meet(unit).hit(1000).fall(units - 1);
    return *this;
  }
  Log& beat(const Foes& foes) {
    for (const auto& [unit, count] : foes) beat(unit, count);
    return *this;
  }
  Log& end(int outcome) { return line(99, 13, std::to_string(outcome)); }
};

struct PlayTest : OnlineTest {
  TestClock now{engine::Date(2026, 6, 10, 12)};  // a Wednesday
  UserData& user = *UserData::Instance();
  UserRecord& record = *UserRecord::Instance();

  PlayTest() { game->dice = Dice(7); }

  template <class End, class... Arguments>
  End report(const Log& battle, const Arguments&... arguments) {
    UIDataManager::Instance()->battleLog = battle.text;
    return ask<End>(arguments...);
  }
  StageEnd win(int stage, Log battle = Log::ofFiveHeroes().beat(101, 3)) {
    EXPECT_TRUE(ask<StageStart>(stage).IsSucceed()) << takeBoxText();
    return report<StageEnd>(battle.end(0));
  }
  // Returns the enemies of the defence's current round.
  Foes foes() const;
  void clearUpTo(PlayerState& account, int last) const {
    for (int id = 1; id <= last; ++id) account.stage(id).stage_now = game->tables.stages.named(id).progressAt(0);
  }

  // Whether the request fails with this error, the player is shown the error's text, and the account stays unchanged.
  template <class T, class... Arguments>
  testing::AssertionResult refuses(Error error, const Arguments&... arguments) {
    const std::string before = storedText();
    const std::string code = ask<T>(arguments...).E.value_or("success"), told = takeBoxText();
    if (code != std::to_string(int(error))) return testing::AssertionFailure() << "the answer is " << code;
    if (told.empty() || told != Lang::ERROR_MSG(code)) return testing::AssertionFailure() << "the box says " << told;
    if (storedText() != before) return testing::AssertionFailure() << "the account has changed";
    return testing::AssertionSuccess();
  }
};
