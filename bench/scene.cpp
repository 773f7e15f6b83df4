// Times for objects and sequences in a frame, and for copying a template.
#include "bench.h"
#include "core/base/game_object.h"
#include "engine/app/app.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

struct Actor : Component {
  LOCAL_COMPONENT(Actor, Component)
  int frames = 0;

  Sequence waitForEver() {
    co_await until([this] { return frames < 0; });
  }
  Sequence wakeEachFrame() {
    while (true) co_await nextFrame();
  }
};

struct BusyActor : Actor {
  LOCAL_COMPONENT(BusyActor, Actor)
  void onFrame() override { ++frames; }
};

constexpr int crowd = 10'000;

// Returns the time that a frame takes for each object of a crowd; `prepare` sets them up.
template <class Prepare>
double eachFrame(Prepare prepare) {
  App app;
  for (int i = 0; i < crowd; ++i) prepare(*create("actor"));
  return bench::nanoseconds([&] { app.frame(); }) / crowd;
}

double copyOfAHundredObjects() {
  App app;
  const GameObject source = create("unit");
  for (int i = 0; i < 99; ++i) create("part", source)->add<Actor>();
  return bench::nanoseconds([&] {
    destroy(copy(source));
    app.frame();
  });
}

}  // namespace

int main() {
  const auto waiting = [](SceneObject& object) {
    const Ref<Actor> actor = object.add<Actor>();
    actor->start(actor->waitForEver());
  };
  const auto woken = [](SceneObject& object) {
    const Ref<Actor> actor = object.add<Actor>();
    actor->start(actor->wakeEachFrame());
  };
  bench::figure("engine.sequence_wait", eachFrame(waiting), "ns", "<=20");
  bench::figure("engine.sequence_step", eachFrame(woken), "ns", "<=50");
  bench::figure("engine.frame_handler", eachFrame([](SceneObject& object) { object.add<BusyActor>(); }), "ns", "<=20");
  bench::figure("engine.copy_100_objects", copyOfAHundredObjects() / 1000, "us", "<=100");
}
