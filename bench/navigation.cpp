// Time for 40 agents to walk on a stage's floor.
#include "bench.h"
#include "core/base/game_object.h"
#include "engine/app/app.h"
#include "engine/physics/floor.h"
#include "engine/physics/nav_agent.h"
#include "engine/scene/world.h"

using namespace engine;

// Keeps 40 agents walking to and fro on one floor and times a whole frame of it, including the new
// destination for whoever has arrived.
int main() {
  App app;
  create("floor")->add<Floor>()->size = {120, 15};
  std::vector<Ref<NavAgent>> agents;
  for (int i = 0; i < 40; ++i) {
    const GameObject object = create("agent");
    // Ten columns from x = -46 to 44, four rows from z = -5 to 5.5.
    object->setPosition({float(i % 10) * 10 - 46, 0, float(i / 10) * 3.5f - 5});
    agents.push_back(object->add<NavAgent>());
  }

  const auto walk = [&] {
    for (const Ref<NavAgent>& agent : agents)
      if (!agent->hasPath()) agent->setDestination({agent->object().position().x > 0 ? -50.f : 50.f, 0, 0});
    app.frame();
  };
  bench::figure("engine.40_agents_walk", bench::nanoseconds(walk) / 1000, "us", "<=100");
}
