#include "battle/fx/side_by_side.h"

#include <algorithm>
#include <cmath>

#include "battle/ai/stage_ai_handler.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/shadow_script.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(SideBySide)

namespace {

// Units of the world.
constexpr float farthest = 0.45f;  // else its blows would miss
constexpr float pace = 0.8f;       // a second
constexpr float level = 0.15f;     // so close, it doesn't matter who is on which side

// Shares of a figure that must be seen, beside the one in front or over its head.
constexpr float neededWidth = 0.7f, neededHeight = 0.7f;
constexpr int rounds = 4;           // in a crowd one step aside asks for the next
constexpr float largeScale = 1.5f;  // others stand in front of those, and not beside them

bool takesPart(const GameObject& unit) {
  const StageAIHandler* ai = StageAIHandler::of(unit);
  return ai && ai->unit && !Unit::isObject(ai->unit->kind) && !ai->isChainAttackDirection && !ai->status->isDie() &&
         unit->localScale().x < largeScale;
}

}  // namespace

void SideBySide::onFrame() {
  const FactoryManager* const battle = FactoryManager::Instance();
  const Ref<CameraManager> rig = battle ? battle->CameraManager : nullptr;
  const Ref<Camera> camera = rig ? rig->getMainCamera() : nullptr;
  if (!camera) return;
  findFigures(*camera);
  const Vec3 sight = camera->object().rotation() * axis::forward;
  const float tilt = std::max(-sight.y, 0.f) / std::max(std::hypot(sight.x, sight.z), 0.1f);
  findPairs(tilt);
  for (int round = 0; round < rounds; ++round)
    for (const auto& [left, right, missing] : pairs) {
      const float step = std::max(missing + left.wish - right.wish, 0.f) / 2;
      left.wish -= step;
      right.wish += step;
    }

  const Vec3 right = camera->object().rotation() * axis::right;
  const float step = pace * gameClock().frameTime;
  for (const Figure& figure : figures) {
    const float wish = std::clamp(figure.wish, -farthest, farthest);
    figure.shown->standAside(right * (figure.aside + std::clamp(wish - figure.aside, -step, step)));
  }
}

void SideBySide::findFigures(const Camera& camera) {
  const Vec3 eye = camera.object().position(), sight = camera.object().rotation() * axis::forward;
  const Vec3 right = camera.object().rotation() * axis::right;
  units.clear();
  figures.clear();
  for (const GameObject& unit : object().get<StageUnitController>()->getAll(true, units)) {
    ShadowScript* const shown = ShadowScript::of(*unit);
    if (!shown) continue;
    const Vec2 size = shown->figureSize();
    if (!takesPart(unit) || size.y <= 0) {
      shown->standAside(Vec3(0));
      continue;
    }
    const Vec3 place = unit->position() - eye;
    const float distance = std::max(dot(place, sight), 0.1f);
    figures.push_back({shown, distance, dot(place, right) / distance, size, dot(shown->aside(), right)});
  }
}

// In a crowd of hundreds nearly all of them are too far apart. They are sorted out without a branch for each, which the
// processor couldn't foresee.
void SideBySide::findPairs(float tilt) {
  pairs.clear();
  near.resize(figures.size());
  for (auto one = figures.begin(); one != figures.end(); ++one) {
    auto end = near.begin();
    for (auto other = one + 1; other != figures.end(); ++other) {
      const float reach = neededWidth * (one->size.x + other->size.x) / 2 + 2 * farthest;
      *end = &*other;
      end += int(shareHidden(*one, *other, tilt) > 0) & int(std::abs(gapBetween(*one, *other)) < reach);
    }
    for (auto other = near.begin(); other != end; ++other) addPair(*one, **other, tilt);
  }
}

float SideBySide::gapBetween(const Figure& one, const Figure& other) {
  return (other.across - one.across) * (one.distance + other.distance) / 2;
}

// The steeper the camera looks down, the sooner the one behind stands above the other's head.
float SideBySide::shareHidden(const Figure& one, const Figure& other, float tilt) {
  const float height = one.distance < other.distance ? one.size.y : other.size.y;
  return 1 - std::abs(other.distance - one.distance) * tilt / (height * neededHeight);
}

// One goes to the left and one to the right, as far as they hide each other.
void SideBySide::addPair(Figure& one, Figure& other, float tilt) {
  const float gap = gapBetween(one, other), shownGap = gap + other.aside - one.aside;
  const bool isLeft = (std::abs(gap) < level ? shownGap : gap) >= 0;
  const float needed = shareHidden(one, other, tilt) * neededWidth * (one.size.x + other.size.x) / 2;
  const float missing = needed - (isLeft ? gap : -gap);
  if (missing > -2 * farthest) pairs.push_back({isLeft ? one : other, isLeft ? other : one, missing});
}
