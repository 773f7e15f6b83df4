// Lets an object fly, fall and be pushed in physics steps. Walls stop it: solid colliders of objects without a body.
// Bodies pass through each other. There is neither drag nor friction, so a constant velocity covers exactly
// velocity × time.
#pragma once

#include "engine/scene/component.h"

namespace engine {

class Body : public Component {
  COMPONENT(Body, Component)

  // Bits of `frozen`. Bodies never turn by themselves; freezing a rotation changes nothing.
  enum Freeze { PositionX = 2, PositionY = 4, PositionZ = 8, Rotations = 112, Everything = 126 };

  Vec3 velocity{0};  // units per second
  float mass = 1;
  bool kinematic = false;  // true: moves only when code sets its position
  bool gravity = true;
  int frozen = 0;
  FIELDS(velocity, mass, kinematic, gravity, frozen)

  // Pushes during the next physics step.
  void addForce(Vec3 force) { force_ += force; }

  void onEnabled() override;
  void onDisabled() override;

 private:
  friend struct Simulation;
  Vec3 force_{0};
};

}  // namespace engine
