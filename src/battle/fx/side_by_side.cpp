#include "battle/fx/side_by_side.h"

#include <algorithm>
#include <cmath>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/shadow_script.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(SideBySide)

namespace {

// Distances in units of the world.
constexpr float farthest = 0.45f;  // maximum shift; beyond it, attacks would seem to miss
constexpr float pace = 0.8f;       // units per second
constexpr float level = 0.15f;     // for smaller gaps, the figures keep the sides on which they are shown

// Shares of a figure that must be visible, beside the one in front or above it.
constexpr float neededWidth = 0.7f, neededHeight = 0.7f;
constexpr int rounds = 4;           // iterations, because in a crowd one shift makes the next necessary
constexpr float largeScale = 1.5f;  // units from this scale on aren't shifted, as smaller ones in front don't hide them

bool takesPart(const GameObject& unit) {
  if (unit->localScale().x >= largeScale) return false;
  const StageAIHandler* ai = StageAIHandler::of(unit);
  if (!ai) return true;  // an actor of a story
  return ai->unit && !Unit::isObject(ai->unit->kind) && !ai->isChainAttackDirection && !ai->status->isDie();
}

}  // namespace

void SideBySide::onFrame() {
  const Ref<CameraManager> rig = battle::camera();
  const Ref<Camera> camera = rig ? rig->getMainCamera() : nullptr;
  if (!camera) return;
  findFigures(*camera);
  findPairs();
  std::vector<float> wishes(figures.size());  // wanted shifts to the right
  for (int round = 0; round < rounds; ++round)
    for (const Pair& pair : pairs) {
      float &left = wishes[pair.left], &right = wishes[pair.right];
      const float step = std::max(pair.missing + left - right, 0.f) / 2;
      left -= step;
      right += step;
    }

  const Vec3 right = camera->object().rotation() * axis::right;
  const float step = pace * gameClock().frameTime;
  for (std::size_t i = 0; i < figures.size(); ++i) {
    const Figure& figure = figures[i];
    const float wish = std::clamp(wishes[i], -farthest, farthest);
    figure.shown->setDisplayOffset(right * (figure.aside + std::clamp(wish - figure.aside, -step, step)));
  }
}

void SideBySide::findFigures(const Camera& camera) {
  const Vec3 eye = camera.object().position(), sight = camera.object().rotation() * axis::forward;
  const Vec3 right = camera.object().rotation() * axis::right;
  const float tilt = std::max(-sight.y, 0.f) / std::max(std::hypot(sight.x, sight.z), 0.1f);
  Units units;
  figures.clear();
  object().get<StageUnitController>()->getAll(true, units);
  if (const Ref<EventSceneHandler> stories = object().get<EventSceneHandler>()) stories->addActorsOnStage(units);
  for (const GameObject& unit : units) {
    ShadowScript* const shown = ShadowScript::of(*unit);
    if (!shown) continue;
    const Vec2 size = shown->figureSize();
    if (!takesPart(unit) || size.y <= 0) {
      shown->setDisplayOffset(Vec3(0));
      continue;
    }
    const Vec3 place = unit->position() - eye;
    const float distance = std::max(dot(place, sight), 0.1f);
    figures.push_back({shown, distance, dot(place, right) / distance, size.x, tilt / (size.y * neededHeight),
                       dot(shown->aside(), right)});
  }
}

// Finds the pairs that hide each other, and how far to move them apart. None has to move if the figure behind is
// visible above the other's head, which depends on how steeply the camera looks down.
void SideBySide::findPairs() {
  pairs.clear();
  for (std::size_t i = 0; i < figures.size(); ++i)
    for (std::size_t j = i + 1; j < figures.size(); ++j) {
      const Figure &one = figures[i], &other = figures[j];
      const float behind = other.distance - one.distance;
      const float shareHidden = 1 - std::abs(behind) * (behind > 0 ? one.rise : other.rise);
      const float needed = shareHidden * neededWidth * (one.width + other.width) / 2;
      const float gap = (other.across - one.across) * (one.distance + other.distance) / 2;
      if (needed <= 0 || std::abs(gap) >= needed + 2 * farthest) continue;
      const float shownGap = gap + other.aside - one.aside;
      const bool isLeft = (std::abs(gap) < level ? shownGap : gap) >= 0;
      pairs.push_back({isLeft ? i : j, isLeft ? j : i, needed - (isLeft ? gap : -gap)});
    }
}
