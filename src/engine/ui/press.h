// A player's hand for tests and the tour. It does no more than a real one could, and at once: the handlers have run
// when a call returns. The result says why it couldn't be done, and is empty when all went well.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"

namespace engine {

// The path begins at the top of a scene, or at any active object: "PopCanvas/Settings/Close", "Settings/Close",
// "Close".
[[nodiscard]] std::string press(std::string_view path);
[[nodiscard]] std::string press(const Ref<SceneObject>& object);
// Presses and stays down while frames pass, until `letGo`.
[[nodiscard]] std::string hold(std::string_view path);
[[nodiscard]] std::string hold(const Ref<SceneObject>& object);
void letGo();
// Notches are positive away from the player, which leads toward a list's top.
[[nodiscard]] std::string turnWheel(std::string_view path, float notches);
// Presses there, moves that far in interface units and lets go.
[[nodiscard]] std::string drag(std::string_view path, Vec2 by);
// Presses a text field and types.
[[nodiscard]] std::string typeText(std::string_view path, const std::string& text);

// The active object that such a path names; none when there is none.
Ref<SceneObject> findShown(std::string_view path);

}  // namespace engine
