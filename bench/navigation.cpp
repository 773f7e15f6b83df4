// What it costs to make a stage's floor walkable, and to walk on it.
#include "bench.h"
#include "engine/app/app.h"
#include "engine/physics/floor.h"
#include "engine/physics/nav_agent.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

Ref<Floor> floor(Vec3 center, Vec2 size, bool blocked) {
  const GameObject object = create("floor");
  object->setPosition(center);
  const Ref<Floor> made = object->add<Floor>();
  made->size = size;
  made->blocked = blocked;
  return made;
}

}  // namespace

int main() {
  App app;
  const Ref<Floor> ground = floor({0, 0, 0}, {120, 15}, false);
  for (int i = 0; i < 12; ++i) floor({float(i) * 9 - 50, 0, float(i % 4) * 4 - 6}, {2, 2}, true);
  std::vector<Ref<NavAgent>> agents;
  for (int i = 0; i < 40; ++i) {
    const GameObject object = create("agent");
    object->setPosition({float(i % 10) * 10 - 46, 0, float(i / 10) * 3.5f - 5});
    agents.push_back(object->add<NavAgent>());
  }

  const auto build = [&] {
    ground->setEnabled(false);
    ground->setEnabled(true);
    agents[0]->isOnMesh();
  };
  bench::figure("engine.floor_120x15", bench::nanoseconds(build) / 1e6, "ms", "<=12");

  const auto walk = [&] {
    for (const Ref<NavAgent>& agent : agents)
      if (!agent->hasPath()) agent->setDestination({agent->object().position().x > 0 ? -50.f : 50.f, 0, 0});
    app.frame();
  };
  bench::figure("engine.40_agents_walk", bench::nanoseconds(walk) / 1000, "us", "<=100");

  float side = 1;
  const auto send = [&] {
    side = -side;
    agents[0]->setDestination({side * 50, 0, side * 5});
  };
  bench::figure("engine.agent_destination", bench::nanoseconds(send) / 1000, "us", "<=5");
}
