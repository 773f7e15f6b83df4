// Two colliders that touch, as Component::onContact hears of it.
#pragma once

#include "engine/physics/collider.h"

namespace engine {

struct Contact {
  Ref<Collider> own;
  Ref<Collider> other;
  Ref<SceneObject> object;  // the one of `other`
};

}  // namespace engine
