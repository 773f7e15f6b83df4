// Screen position of a label that floats over a unit: its home, or above or below it, so that older labels stay
// legible. All values are in units of the interface.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/math.h"

struct LabelSpot {
  engine::Vec2 size{0};  // including the gap to other labels
  engine::Vec2 home{0};
  bool mayDrop = true;  // otherwise it only moves upward

  // `older` contains labels that are derived from this struct and have isSeen(): whether they still need their space.
  void settleAmong(const auto& older) { lift = liftShown = freeLift(older); }
  void giveWayTo(const auto& older, float elapsed) {
    lift = freeLift(older);
    liftShown += std::clamp(lift - liftShown, -stepSpeed * elapsed, stepSpeed * elapsed);
  }

  engine::Vec3 place() const { return {home.x, home.y + liftShown, 0}; }
  bool sharesColumnWith(const LabelSpot& other) const {
    return std::abs(home.x - other.home.x) < (size.x + other.size.x) / 2;
  }

 private:
  static constexpr float stepSpeed = 300;  // units per second
  static constexpr float rounding = 0.5f;

  float levelOf(const LabelSpot& other) const { return other.home.y + other.lift - home.y; }
  float spacingTo(const LabelSpot& other) const { return (other.size.y + size.y) / 2; }

  // Returns the current lift if that place is free, otherwise the nearest free one directly above or below another
  // label.
  float freeLift(const auto& older) const {
    const auto isInTheWay = [this](const auto& other) { return other.isSeen() && sharesColumnWith(other); };
    const auto isFree = [&](float level) {
      return (mayDrop || level >= 0) && std::ranges::none_of(older, [&](const auto& other) {
               return std::abs(levelOf(other) - level) < spacingTo(other) - rounding && isInTheWay(other);
             });
    };
    if (isFree(lift)) return lift;

    float nearest = std::numeric_limits<float>::max();  // above the topmost label there is always space
    for (const auto& other : older) {
      if (!isInTheWay(other)) continue;
      for (const float level : {levelOf(other) - spacingTo(other), levelOf(other) + spacingTo(other)})
        if (std::abs(level - lift) < std::abs(nearest - lift) && isFree(level)) nearest = level;
    }
    return nearest;
  }

  float lift = 0;       // wanted offset above `home`
  float liftShown = 0;  // displayed offset, moving toward `lift`
};
