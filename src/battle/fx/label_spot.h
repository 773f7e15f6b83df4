// Where something that floats over a unit stands on the screen: at its home, or so far above or below it that older
// ones stay legible. All in units of the interface.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/math.h"

struct LabelSpot {
  engine::Vec2 size{0};  // with the gap that it keeps
  engine::Vec2 home{0};
  bool mayDrop = true;  // else it makes room only upward

  // `older` holds labels that are derived from this and say whether they still need their room: isSeen().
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
  static constexpr float stepSpeed = 300;  // a second
  static constexpr float rounding = 0.5f;

  float levelOf(const LabelSpot& other) const { return other.home.y + other.lift - home.y; }
  float spacingTo(const LabelSpot& other) const { return (other.size.y + size.y) / 2; }

  // Where it is while that is free; else the nearest place right above or below one of the others.
  float freeLift(const auto& older) const {
    const auto isInTheWay = [this](const auto& other) { return other.isSeen() && sharesColumnWith(other); };
    const auto isFree = [&](float level) {
      return (mayDrop || level >= 0) && std::ranges::none_of(older, [&](const auto& other) {
               return std::abs(levelOf(other) - level) < spacingTo(other) - rounding && isInTheWay(other);
             });
    };
    if (isFree(lift)) return lift;

    float nearest = std::numeric_limits<float>::max();  // above the topmost there is always room
    for (const auto& other : older) {
      if (!isInTheWay(other)) continue;
      for (const float level : {levelOf(other) - spacingTo(other), levelOf(other) + spacingTo(other)})
        if (std::abs(level - lift) < std::abs(nearest - lift) && isFree(level)) nearest = level;
    }
    return nearest;
  }

  float lift = 0;       // above its home, where it has room
  float liftShown = 0;  // on the way there
};
