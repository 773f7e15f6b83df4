#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

struct Runner : Component {
  LOCAL_COMPONENT(Runner, Component)
  std::vector<std::string> steps;
  SequenceHandle handle;
  bool ready = false;
  int ticks = 0;

  void note(std::string step) { steps.push_back(std::move(step)); }
  void tick() { ++ticks; }

  Sequence count(int frames) {
    for (int i = 0; i < frames; ++i) {
      note(std::to_string(i));
      co_await nextFrame();
    }
    note("end");
  }
  Sequence stopMyself() {
    co_await nextFrame();
    handle.stop();
    note("still here");
    co_await nextFrame();
    note("never");
  }
  Sequence hideMyself() {
    co_await nextFrame();
    object().setActive(false);
    note("hidden");
    co_await nextFrame();
    note("never");
  }
  Sequence destroyMyself() {
    co_await nextFrame();
    destroy(Ref<SceneObject>(&object()));
    ++ticks;  // the component's memory still exists
    co_await nextFrame();
  }
  Sequence stopInside(bool isStoppedBefore) {
    co_await nextFrame();
    if (isStoppedBefore) handle.stop();
    co_await stopAtOnce();
    note("never");
  }
  Sequence stopAtOnce() {
    handle.stop();
    note("inside");
    co_return;
  }
  Sequence failing() {
    co_await nextFrame();
    throw std::runtime_error("on purpose");
  }
  Sequence outer() {
    note("before");
    co_await count(1);
    try {
      co_await failing();
    } catch (const std::runtime_error&) {
      note("caught");
    }
    co_await until([this] { return ready; });
    note("ready");
  }
  Sequence wait(Wait wait, std::string name) {
    co_await wait;
    note(name);
  }
  Sequence joins(SequenceHandle other) {
    co_await other;
    note("joined");
  }
};

struct ScheduleTest : testing::Test {
  App app;
  Ref<SceneObject> object = create("runner");
  Ref<Runner> runner = object->add<Runner>();
  using Steps = std::vector<std::string>;
};

}  // namespace

TEST_F(ScheduleTest, SequenceStartsAtOnceAndResumesEachFrame) {
  const SequenceHandle handle = runner->start(runner->count(2));
  EXPECT_EQ(runner->steps, Steps{"0"});
  app.frame();
  EXPECT_EQ(runner->steps, (Steps{"0", "1"}));
  EXPECT_TRUE(handle.running());
  app.frame();
  EXPECT_EQ(runner->steps, (Steps{"0", "1", "end"}));
  EXPECT_FALSE(handle.running());
  handle.stop();
}

TEST_F(ScheduleTest, StoppedSequenceFinishesItsStep) {
  runner->handle = runner->start(runner->stopMyself());
  app.frames(3);
  EXPECT_EQ(runner->steps, Steps{"still here"});
  runner->start(runner->hideMyself());
  app.frame();
  object->setActive(true);
  app.frames(3);
  EXPECT_EQ(runner->steps, (Steps{"still here", "hidden"}));
  runner->start(runner->destroyMyself());
  app.frames(3);
  EXPECT_FALSE(runner);
}

TEST_F(ScheduleTest, StopAppliesToAwaitedSequences) {
  runner->handle = runner->start(runner->stopInside(true));
  app.frames(3);
  EXPECT_EQ(runner->steps, Steps{});
  runner->handle = runner->start(runner->stopInside(false));
  app.frames(3);
  EXPECT_EQ(runner->steps, Steps{"inside"});
}

TEST_F(ScheduleTest, SequencesAwaitOthersAndTheirFailures) {
  runner->start(runner->outer());
  app.frames(4);
  EXPECT_EQ(runner->steps, (Steps{"before", "0", "end", "caught"}));
  runner->ready = true;
  app.frame();
  EXPECT_EQ(runner->steps.back(), "ready");

  const SequenceHandle counting = runner->start(runner->count(2));
  runner->start(runner->joins(counting));
  app.frames(4);
  EXPECT_EQ(runner->steps.back(), "joined");
  // A sequence that was stopped never reaches its end, so another that awaits it doesn't go on.
  const SequenceHandle cut = runner->start(runner->count(9));
  runner->start(runner->joins(cut));
  cut.stop();
  const std::size_t before = runner->steps.size();
  app.frames(12);
  EXPECT_EQ(runner->steps.size(), before);
  // The end of a later sequence, which reuses its slot, doesn't count for the stopped one.
  runner->start(runner->joins(runner->start(runner->count(2))));
  runner->steps.clear();
  app.frames(4);
  EXPECT_EQ(runner->steps, (Steps{"1", "end", "joined"}));
}

TEST_F(ScheduleTest, FailureEndsOnlyItsSequence) {
  std::vector<std::string> lines;
  const int listener = addLogListener([&](std::string_view text, std::string_view where, LogLevel level) {
    if (level == LogLevel::Exception) lines.push_back(std::string(where) + ": " + std::string(text));
  });
  const SequenceHandle failing = runner->start(runner->failing());
  const SequenceHandle counting = runner->start(runner->count(5));
  app.frames(2);
  removeLogListener(listener);
  EXPECT_FALSE(failing.running());
  EXPECT_TRUE(counting.running());
  ASSERT_EQ(lines.size(), 1u);
  EXPECT_NE(lines[0].find("Runner: on purpose"), std::string::npos) << lines[0];
}

TEST_F(ScheduleTest, HiddenOwnersKeepOnlyDelayedCalls) {
  object->setActive(false);
  EXPECT_FALSE(runner->start(runner->count(1)));
  EXPECT_TRUE(runner->steps.empty());
  runner->after(0, &Runner::tick);
  runner->every(0, 0.1f, &Runner::tick);
  app.frame();
  EXPECT_EQ(runner->ticks, 2);
  app.runFor(1);
  EXPECT_EQ(runner->ticks, 12);
  EXPECT_TRUE(runner->isPending(&Runner::tick));
  runner->cancel(&Runner::tick);
  EXPECT_FALSE(runner->isPending(&Runner::tick));
  app.runFor(1);
  EXPECT_EQ(runner->ticks, 12);
}

TEST_F(ScheduleTest, RepeatingCallsCatchUpInLongFrames) {
  setTargetFrameRate(5);
  runner->every(0.1f, 0.05f, &Runner::tick);
  app.frame();
  EXPECT_EQ(runner->ticks, 3);  // at 0.1, 0.15 and 0.2
}

TEST_F(ScheduleTest, GameTimeStandsStillAtScaleZero) {
  setTimeScale(0);
  runner->start(runner->wait(seconds(0.1f), "game"));
  runner->start(runner->wait(nextPhysicsStep(), "physics"));
  runner->start(runner->wait(realSeconds(0.1f), "real"));
  runner->start(runner->wait(nextFrame(), "frame"));
  app.frames(10);
  EXPECT_EQ(runner->steps, (Steps{"frame", "real"}));
  setTimeScale(1);
  app.frames(3);
  EXPECT_EQ(runner->steps, (Steps{"frame", "real", "physics", "game"}));
}

TEST_F(ScheduleTest, LambdaLivesAsLongAsItsSequence) {
  std::string longText(100, 'x');
  runner->start([this, longText]() -> Sequence {
    co_await nextFrame();
    runner->note(longText);
  });
  app.frame();
  EXPECT_EQ(runner->steps, Steps{longText});
}

TEST_F(ScheduleTest, DestroyedComponentEndsItsSequences) {
  const Ref<Runner> host = create("host")->add<Runner>();
  host->start(runner->count(3));
  destroy(object);
  app.frames(3);
  EXPECT_TRUE(host);
}

TEST(Event, ListenersMayChangeDuringCall) {
  Event<int> event;
  std::vector<int> heard;
  int second = 0;
  event.add([&](int n) {
    heard.push_back(n);
    event.remove(second);
    event.add([&](int m) { heard.push_back(m * 100); });
  });
  second = event.add([&](int n) { heard.push_back(n * 10); });
  event.add([](int) { throw std::runtime_error("harms nobody"); });
  event(1);
  EXPECT_EQ(heard, (std::vector<int>{1, 10}));
  event(2);
  EXPECT_EQ(heard, (std::vector<int>{1, 10, 2, 200}));
}

TEST(Event, ListenersAreRemovedWithTheirComponent) {
  App app;
  Event<> event;
  const Ref<SceneObject> object = create("a");
  const Ref<Runner> runner = object->add<Runner>();
  event.add(runner.get(), &Runner::tick);
  event.add(runner.get(), &Runner::tick);
  event.remove(runner.get(), &Runner::tick);
  event();
  EXPECT_EQ(runner->ticks, 1);
  destroy(object);
  EXPECT_TRUE(event.empty());
  event();
}
