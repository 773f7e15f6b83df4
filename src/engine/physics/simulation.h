// What happens in each physics step after the step handlers. Only the frame loop uses this.
#pragma once

namespace engine {

class Body;

struct Simulation {
  static void moveBodies();
  // Calls `onContact` on both objects, once for each pair of colliders that touch. One of the two needs a body, on its
  // object or above: contacts between scenery aren't reported.
  static void tellContacts();

 private:
  static void move(Body& body);
};

}  // namespace engine
