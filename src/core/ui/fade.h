// What changes little by little: `co_await over(0.5f, [this](float share) { ... });`
#pragma once

#include <functional>

#include "core/base/game_object.h"

// From the next frame on it tells `show` what share of that game time has passed; the last is exactly 1.
engine::Sequence over(float seconds, std::function<void(float share)> show);
// From what shows now.
engine::Sequence fadeTo(engine::Ref<engine::CanvasGroup> group, float alpha, float seconds);
