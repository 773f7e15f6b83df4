// Walks its object to a destination over the floor, round obstacles and other agents. It moves in game time, before
// onFrame is called. Code may write the object's position at any time: the agent goes on from there. While it is
// disabled, its operations do nothing; while it stands on no floor, only `warp` works.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class NavAgent : public Component {
  COMPONENT(NavAgent, Component)

  float speed = 3.5f;        // units per second
  float angularSpeed = 270;  // degrees per second; at 0 it never turns its object
  float radius = 0.5f;
  int priority = 0;  // it walks round agents with the same or a lower number
  FIELDS(speed, angularSpeed, radius, priority)

  bool stopped = false;  // true: keeps its destination, but only steps aside for agents that stand too close
  Vec3 velocity{0};

  bool isOnFloor();
  // Returns false if there is no floor near that point, or the agent itself stands on none.
  bool setDestination(Vec3 point);
  Vec3 destination() const { return destination_; }
  // True from setDestination until the agent arrives.
  bool hasPath() { return hasPath_ && isOnFloor(); }
  bool warp(Vec3 point);

  void onEnabled() override;
  void onDisabled() override;

  static void walkAll();  // moves all agents, once per frame

 private:
  bool settle();
  void walk(float seconds);
  void stepAside(float seconds);
  void turn(Vec3 direction, float seconds);
  Vec2 moved(Vec2 step) const;
  void stand(Vec2 place);

  bool hasPath_ = false;
  Vec3 destination_{0};
  Vec2 goal_{0};  // the place on the floor that is nearest to the destination
  Vec3 lastPosition_{0};
  bool isPlaced_ = false;  // whether the agent itself has put its object on the ground at `lastPosition_`
  float side_ = 0;         // side on which it walks round obstacles: 1 is left, -1 right, 0 none
  bool squeezes_ = false;  // whether it walks straight through a crowd that has hemmed it in at the edge of the floor
};

}  // namespace engine
