// What the panels of all editors do alike.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

namespace tools {

// Work that fails says why in the status line, and gives false.
bool attempt(engine::Text& status, const std::function<void()>& work);

bool isTyping();
void showNumber(engine::TextInput& field, float number);

// Three fields for x, y and z, from `first` on.
using NumberFields = std::vector<engine::Ref<engine::TextInput>>;
void showVector(const NumberFields& fields, engine::Vec3 value, std::size_t first = 0);
std::optional<engine::Vec3> vectorIn(const NumberFields& fields, std::size_t first = 0);

// Where the line of sight through a pixel meets the ground; none above the horizon.
std::optional<engine::Vec3> groundAt(const engine::Camera& camera, engine::Vec2 pixel);
// Moves the camera so that a point of the ground lies under the pixel.
void pan(const engine::Camera& camera, engine::Vec3 held, engine::Vec2 pixel);

}  // namespace tools
