// Small things that the game asks of the engine in many places, beyond what the engine offers itself.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class EngineExtensions {
 public:
  // A text that calls for attention: from opaque to transparent and back once a period, until it is hidden.
  static void playFadeInOut(const engine::Ref<engine::Graphic>& text, float period);
  // A plain file that was shipped beside the program; empty when it is missing.
  static std::string readStreamingFile(const std::string& fileName);
  // On the ground: heights don't count.
  static float Distance2D(engine::Vec3 a, engine::Vec3 b);
};

class EngineUtil {
 public:
  // Whether the back key was let go in this frame, and may be answered. It only leaves a field in which something
  // is written, and does nothing while nothing can be pressed.
  static bool isBackKey();
};

class GameObjectExtensions {
 public:
  // Gives one object the place, rotation and scale that another has within its parent.
  static void ApplyTransform(engine::SceneObject& destination, const engine::SceneObject& source);
};
