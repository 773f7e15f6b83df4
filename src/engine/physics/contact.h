// Two colliders that touch, as passed to Component::onContact.
#pragma once

#include "engine/physics/collider.h"

namespace engine {

struct Contact {
  Ref<Collider> own;
  Ref<Collider> other;
  Ref<SceneObject> object;  // the object of `other`
};

}  // namespace engine
