// A unit of a battle is a scene object; these are lists of them.
#pragma once

#include <vector>

#include "engine/base/ref.h"

namespace engine {
class SceneObject;
}

using Units = std::vector<engine::Ref<engine::SceneObject>>;
