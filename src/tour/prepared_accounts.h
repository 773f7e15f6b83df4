// Prepared accounts for tests, the tour and the benches. A preparation consists of steps, which are applied from left
// to right. Any function that changes an account can be a step, with or without the tables as a second parameter. A
// step for the PlayerState, which is what a login sends, needs no server/account.h:
//
//   prepared::stagesCompleted(3) + prepared::heroesAt(25, 10) + [](PlayerState& account) { account.chip = 0; }
#pragma once

#include <concepts>
#include <functional>
#include <vector>

#include "data/tables/tutorial_script.h"
#include "login/player_state.h"
#include "server/goods.h"

struct Account;
class GameServer;
struct GameTables;

class Preparation {
 public:
  Preparation() = default;
  template <std::invocable<PlayerState&> Step>
  Preparation(Step step) : Preparation(std::function<void(PlayerState&)>(std::move(step))) {}
  Preparation(std::function<void(PlayerState&)> step);
  template <std::invocable<Account&> Step>
    requires(!std::invocable<Step, PlayerState&>)
  Preparation(Step step) {
    if (const std::function<void(Account&)> given = std::move(step))
      steps_.push_back([given](Account& account, const GameTables&) { given(account); });
  }
  template <std::invocable<Account&, const GameTables&> Step>
  Preparation(Step step) : steps_{std::move(step)} {}

  friend Preparation operator+(Preparation first, const Preparation& then) {
    first.steps_.insert(first.steps_.end(), then.steps_.begin(), then.steps_.end());
    return first;
  }
  void applyTo(Account& account, const GameTables& tables) const {
    for (const auto& step : steps_) step(account, tables);
  }
  // Changes the stored account. If there is none of that name, creates it as `prepared::regular()` first.
  void applyAt(GameServer& game, const std::string& nickname) const;

 private:
  std::vector<std::function<void(Account&, const GameTables&)>> steps_;
};

namespace prepared {

// The usual account of tests and of the tour: all tutorials are done, and it has eight heroes of rank 3 and tech 1,
// five of them in the line-ups. It has reviewed the game, so that the client doesn't ask for a review.
Preparation regular();
// Resets the account to that of a new player.
Preparation newcomer();

Preparation tutorialsDone();
Preparation tutorialsUnseen(std::vector<TutorialScript::SORT> tutorials);

Preparation heroes(std::vector<int> ids);  // adds them to the account's heroes
Preparation allHeroes();
Preparation heroesAt(int rank, int tech);  // sets the levels of all heroes that the account has so far
Preparation lineup(std::vector<int> ids);  // for every kind of battle that has a screen, by slot

Preparation stagesCompleted(int last);

Preparation owning(Goods goods);
Preparation rich();               // in all four currencies
Preparation stocked(int copies);  // of every item, mod and spray

}  // namespace prepared
