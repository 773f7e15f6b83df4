// Times of a battle's queries and physics steps with 60 colliders: floor, wall and 58 units.
#include "bench.h"
#include "core/base/game_object.h"
#include "engine/app/app.h"
#include "engine/physics/body.h"
#include "engine/physics/contact.h"
#include "engine/physics/queries.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

// Times a sphere cast and then whole frames with one physics step each, first with the units left
// alone, then with ten of them charging. All of it happens on the same field, so the order counts:
// the casts come before any unit has an Arrow, and the charge starts from wherever the frames
// before left the units. Arrow gives ten units a contact handler, so that reporting contacts is
// part of the step's time.
struct Arrow : Component {
  LOCAL_COMPONENT(Arrow, Component)
  int hits = 0;
  void onContact(const Contact&) override { ++hits; }
};

std::vector<GameObject> field() {
  const Ref<BoxCollider> wall = create("wall")->add<BoxCollider>();
  wall->setSize({60, 100, 15});
  wall->setHollow(true);
  const GameObject floor = create("floor");
  floor->setPosition({0, -0.5f, 0});
  floor->add<BoxCollider>()->setSize({60, 1, 15});

  std::vector<GameObject> units;
  for (int i = 0; i < 58; ++i) {
    const GameObject unit = units.emplace_back(create("unit"));
    // Rows of 15 from x = -21 to 21, with z from -5 to 4.
    unit->setPosition({float(i % 15) * 3 - 21, 0, float(i / 15) * 3 - 5});
    unit->add<CapsuleCollider>()->setCenter({0, 1, 0});
    unit->add<Body>()->frozen = Body::PositionY | Body::Rotations;
  }
  return units;
}

}  // namespace

int main() {
  App app;
  setTargetFrameRate(50);  // one physics step a frame
  const std::vector<GameObject> units = field();
  std::size_t turn = 0;
  const auto cast = [&] {
    const Vec3 from = units[++turn % units.size()]->position();
    return sphereCast(from + axis::up, 0.5f, {1, 0, 0.3f}, 10).size();
  };
  bench::figure("engine.sphere_cast", bench::nanoseconds(cast) / 1000, "us", "<=2");

  for (std::size_t i = 0; i < 10; ++i) units[i]->add<Arrow>();
  bench::figure("engine.physics_step", bench::nanoseconds([&] { app.frame(); }) / 1000, "us", "<=10");

  const auto charge = [&] {
    // Ten frames one way, then ten back; at 50 steps a second that is 42 * 0.2 = 8.4 units of way
    // if nothing is hit.
    const float side = ++turn % 20 < 10 ? 42.f : -42.f;
    for (std::size_t i = 0; i < 10; ++i) units[i]->get<Body>()->velocity = {side, 0, 0};
    app.frame();
  };
  bench::figure("engine.physics_step_10_moving", bench::nanoseconds(charge) / 1000, "us", "<=20");
}
