// Gradual changes: `co_await over(0.5f, [this](float share) { ... });`
#pragma once

#include <functional>

#include "core/base/game_object.h"

// Calls `show` at once and in each further frame, with the share of `seconds` (game time) that has passed. The first
// call passes 0, the last one exactly 1.
engine::Sequence over(float seconds, std::function<void(float share)> show);
// Fades the group from its present alpha to `alpha`.
engine::Sequence fadeTo(engine::Ref<engine::CanvasGroup> group, float alpha, float seconds);
