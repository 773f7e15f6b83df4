// Functions shared by the panels of all editors.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"

namespace tools {

// Runs `work`. If it throws, shows the reason in the status line and returns false.
bool attempt(engine::Text& status, const std::function<void()>& work);

bool isTyping();
void showNumber(engine::TextInput& field, float number);

// Functions for three fields with x, y and z, of which `first` is the index of x.
using NumberFields = std::vector<engine::Ref<engine::TextInput>>;
void showVector(const NumberFields& fields, engine::Vec3 value, std::size_t first = 0);
std::optional<engine::Vec3> vectorIn(const NumberFields& fields, std::size_t first = 0);

// Returns the point of the ground that is visible at a pixel; nullopt above the horizon.
std::optional<engine::Vec3> groundAt(const engine::Camera& camera, engine::Vec2 pixel);
// Moves the camera so that the point `held` of the ground is visible at the pixel.
void pan(const engine::Camera& camera, engine::Vec3 held, engine::Vec2 pixel);

}  // namespace tools
