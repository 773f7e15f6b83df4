// Helpers that the game needs in many places, beyond what the engine offers.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "engine/base/math.h"

class EngineExtensions {
 public:
  // Fades a text out and in again once per period (seconds), until it is hidden.
  static void playFadeInOut(const engine::Ref<engine::Graphic>& text, float period);
  // Reads a text file that is shipped beside the program; empty if it is missing.
  static std::string readStreamingFile(const std::string& fileName);
  // Distance on the ground, without the height.
  static float Distance2D(engine::Vec3 a, engine::Vec3 b);
};

class EngineUtil {
 public:
  // Whether the back key was released in this frame and should be handled: not while the selected text field contains
  // text (the key then only leaves the field), nor while input is blocked (`IgnoreClicks`).
  static bool isBackKey();
};

class GameObjectExtensions {
 public:
  // Copies position, rotation and scale, each relative to the object's parent.
  static void ApplyTransform(engine::SceneObject& destination, const engine::SceneObject& source);
};
