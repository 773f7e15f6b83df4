// Simulates the player's input for tests, the tour and the Enter key. Only what a player could do is possible. The
// handlers have run when a call returns. The result is empty, or the reason why the action was impossible.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"

namespace engine {

// Clicks an object. The path begins at the top of a scene or at any active object: "PopCanvas/Settings/Close",
// "Settings/Close", "Close".
[[nodiscard]] std::string press(std::string_view path);
[[nodiscard]] std::string press(const Ref<SceneObject>& object);
// Presses an object and holds it while frames pass, until `letGo`.
[[nodiscard]] std::string hold(std::string_view path);
[[nodiscard]] std::string hold(const Ref<SceneObject>& object);
void letGo();
// Turns the mouse wheel over an object. Positive notches scroll towards the top of a list.
[[nodiscard]] std::string turnWheel(std::string_view path, float notches);
// Drags from an object by a distance in interface units.
[[nodiscard]] std::string drag(std::string_view path, Vec2 by);
// Clicks a text field and types.
[[nodiscard]] std::string typeText(std::string_view path, const std::string& text);

// Returns the active object with a path as in `press`; null if there is none.
Ref<SceneObject> findShown(std::string_view path);

}  // namespace engine
