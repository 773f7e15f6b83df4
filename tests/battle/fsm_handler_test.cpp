/*
 * Drives a state machine with stub states that write each step into one string on the machine, so
 * that a test can compare the exact order of exits, entries and coroutine steps. The fixture
 * registers IDLE and MOVE, enters IDLE and then empties the record. A state's coroutine begins
 * inside SetState and goes on one frame later, which is why the tests call app.frame() between a
 * request and its late effects. The table of allowed transitions is checked apart from that, by
 * asking mayFollow directly.
 */
#include "battle/units/fsm_handler.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>

#include "battle/commands/command_parameters.h"
#include "battle/units/actor_state.h"
#include "engine/app/app.h"
#include "engine/scene/world.h"

using namespace engine;
using enum ActorState;

namespace {

class Machine : public FSMHandler<ActorState> {
  LOCAL_COMPONENT(Machine, Component)

  std::string steps;
  // Runs after each recorded step, so a test can call the machine or throw in the middle of a
  // transition. The default does nothing, because calling an empty std::function would throw.
  std::function<void()> atEachStep = [] {};
};

class Told : public IState<ActorState> {
 public:
  Told(Machine& owner, ActorState key, std::string name) : owner_(owner), key_(key), name_(std::move(name)) {}

  bool IsTransition(ActorState next) const override { return mayFollow(key_, next); }
  ActorState GetState() const override { return key_; }
  // The first parameter becomes part of the record: {1} gives "enter1" and an empty list gives
  // "enter".
  void Enter(const CommandParameters& list) override { tell("enter" + list.asText(0)); }
  void OnExit() override { tell("exit"); }
  // "begin" is recorded within SetState, "go on" only if the state has not been left by the next
  // frame.
  Sequence OnEnter(const CommandParameters&) override {
    tell("begin");
    co_await nextFrame();
    tell("go on");
  }

 private:
  void tell(const std::string& step) {
    owner_.steps += name_ + " " + step + ", ";
    owner_.atEachStep();
  }

  Machine& owner_;
  ActorState key_;
  std::string name_;
};

class StateMachineTest : public testing::Test {
 protected:
  // Clearing the record drops the entry into IDLE, but its coroutine is still waiting, so "idle go
  // on" comes with the first frame.
  StateMachineTest() {
    machine->AddState(std::make_unique<Told>(*machine, IDLE, "idle"));
    machine->AddState(std::make_unique<Told>(*machine, MOVE, "move"));
    machine->SetState(IDLE, {});
    machine->steps.clear();
  }

  // Declared before the machine, so that it exists when the unit is created and is destroyed after
  // the reference.
  App app;
  Ref<Machine> machine = create("Unit")->add<Machine>();
};

}  // namespace

TEST_F(StateMachineTest, TransitionStopsOldState) {
  // Neither request leaves a trace: IDLE does not restart itself, unlike MOVE below, and DEATH has
  // no state object.
  machine->SetState(IDLE, {});
  machine->SetState(DEATH, {});  // not registered
  app.frame();
  EXPECT_EQ(std::exchange(machine->steps, ""), "idle go on, ");

  machine->SetState(MOVE, {1});
  // Replaces the first MOVE before a frame has passed, so that one's "go on" must be missing from
  // the record.
  machine->SetState(MOVE, {2});
  app.frame();
  EXPECT_EQ(machine->steps, "idle exit, move enter1, move begin, move exit, move enter2, move begin, move go on, ");
  EXPECT_EQ(machine->GetPrevState(), MOVE);
}

TEST_F(StateMachineTest, RequestDuringTransitionIsIgnored) {
  // Requests made by "idle exit", "move enter" and "move begin" fall inside the transition and are
  // dropped. The one made by "move go on", a frame later, succeeds.
  machine->atEachStep = [this] { machine->SetState(IDLE, {}); };
  machine->SetState(MOVE, {});
  EXPECT_EQ(machine->GetNowState(), MOVE);
  app.frame();
  EXPECT_EQ(machine->GetNowState(), IDLE);
}

TEST_F(StateMachineTest, InactiveUnitChangesStateWithoutSequence) {
  // Exit and Enter still run on an inactive object, but "begin" is missing because the coroutine
  // is not started.
  machine->object().setActive(false);
  machine->SetState(MOVE, {});
  EXPECT_EQ(machine->steps, "idle exit, move enter, ");
}

TEST_F(StateMachineTest, ThrowingStateReleasesLock) {
  // The exception comes from "idle exit", in the middle of the transition. If the lock stayed set,
  // the second request would be dropped and MOVE never reached.
  machine->atEachStep = [] { throw std::runtime_error("broken"); };
  EXPECT_THROW(machine->SetState(MOVE, {}), std::runtime_error);
  machine->atEachStep = [] {};
  machine->SetState(MOVE, {});
  EXPECT_EQ(machine->GetNowState(), MOVE);
}

TEST_F(StateMachineTest, AllowedTransitions) {
  using States = std::set<ActorState>;
  const std::pair<ActorState, States> cases[] = {
      {SKILL_FIX,
       {IDLE, DEATH, CHEER, FEARRUN, SKILL_CHAIN, REVIVAL, DEATH_DEALY, KNOCKBACK, KNOCKDOWN, CHAINKNOCKDOWN,
        IDLE_BATTLE}},
      {ESCAPE,
       {IDLE, MOVE, DEATH, CHEER, FEARRUN, COME, SKILL_CHAIN, REVIVAL, DEATH_DEALY, KNOCKBACK, KNOCKDOWN,
        CHAINKNOCKDOWN, IDLE_BATTLE}},
      {SKILL_CHAIN, {INIT, IDLE, DEATH, REVIVAL, DEATH_DEALY, IDLE_BATTLE}},
      {SUMMON_TURN, {IDLE, DEATH, CHEER, REVIVAL, DEATH_DEALY, KNOCKDOWN, CHAINKNOCKDOWN, IDLE_BATTLE}},
      {KNOCKDOWN, {IDLE, DEATH, CHEER, COME, REVIVAL, DEATH_DEALY, KNOCKDOWN, CHAINKNOCKDOWN, IDLE_BATTLE}},
      {CHAINKNOCKDOWN, {IDLE, DEATH, CHEER, REVIVAL, DEATH_DEALY, IDLE_BATTLE}},
      {CHEER, {IDLE}},
      {DEATH, {REVIVAL}},
      {REVIVAL, {INIT}},
  };
  for (const auto& [current, expected] : cases) {
    States allowed;
    // Tries the values from 0 to IDLE_BATTLE. Comparing whole sets also finds a transition that is
    // allowed but not listed.
    for (int next = 0; next <= int(IDLE_BATTLE); ++next)
      if (mayFollow(current, ActorState(next))) allowed.insert(ActorState(next));
    EXPECT_EQ(allowed, expected) << int(current);
  }
}
