#include "battle/fx/side_by_side.h"

#include <algorithm>
#include <cmath>

#include "battle/ai/stage_ai_handler.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/shadow_script.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/vector_register.h"
#include "engine/scene/clock.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(SideBySide)

namespace {

// Units of the world.
constexpr float farthest = 0.45f;   // else its blows would miss
constexpr float pace = 0.8f;        // a second
constexpr float rounding = 0.001f;  // of what a row is asked and what a pair is
constexpr float level = 0.15f;      // so close, it doesn't matter who is on which side

// Shares of a figure that must be seen, beside the one in front or over its head.
constexpr float neededWidth = 0.7f, neededHeight = 0.7f;
constexpr int rounds = 4;           // in a crowd one step aside asks for the next
constexpr float largeScale = 1.5f;  // others stand in front of those, and not beside them

bool takesPart(const GameObject& unit) {
  if (unit->localScale().x >= largeScale) return false;
  const StageAIHandler* ai = StageAIHandler::of(unit);
  if (!ai) return true;  // an actor of a story
  return ai->unit && !Unit::isObject(ai->unit->kind) && !ai->isChainAttackDirection && !ai->status->isDie();
}

}  // namespace

void SideBySide::onFrame() {
  const Ref<FactoryManager> battle = FactoryManager::Instance();
  const Ref<CameraManager> rig = battle ? battle->CameraManager : nullptr;
  const Ref<Camera> camera = rig ? rig->getMainCamera() : nullptr;
  if (!camera) return;
  findFigures(*camera);
  findPairs();
  wishes.assign(figures.size(), 0);
  for (int round = 0; round < rounds; ++round)
    for (const Pair& pair : pairs) {
      float &left = wishes[std::size_t(pair.left)], &right = wishes[std::size_t(pair.right)];
      const float step = std::max(pair.missing + left - right, 0.f) / 2;
      left -= step;
      right += step;
    }

  const Vec3 right = camera->object().rotation() * axis::right;
  const float step = pace * gameClock().frameTime;
  for (std::size_t i = 0; i < figures.size(); ++i) {
    const Figure& figure = figures[i];
    const float wish = std::clamp(wishes[i], -farthest, farthest);
    figure.shown->standAside(right * (figure.aside + std::clamp(wish - figure.aside, -step, step)));
  }
}

void SideBySide::findFigures(const Camera& camera) {
  const Vec3 eye = camera.object().position(), sight = camera.object().rotation() * axis::forward;
  const Vec3 right = camera.object().rotation() * axis::right;
  const float tilt = std::max(-sight.y, 0.f) / std::max(std::hypot(sight.x, sight.z), 0.1f);
  units.clear();
  figures.clear();
  object().get<StageUnitController>()->getAll(true, units);
  if (const Ref<EventSceneHandler> stories = object().get<EventSceneHandler>()) stories->addActorsOnStage(units);
  for (const GameObject& unit : units) {
    ShadowScript* const shown = ShadowScript::of(*unit);
    if (!shown) continue;
    const Vec2 size = shown->figureSize();
    if (!takesPart(unit) || size.y <= 0) {
      shown->standAside(Vec3(0));
      continue;
    }
    const Vec3 place = unit->position() - eye;
    const float distance = std::max(dot(place, sight), 0.1f);
    const Outline outline{distance, dot(place, right) / distance, size.x, tilt / (size.y * neededHeight)};
    figures.push_back({shown, outline, dot(shown->aside(), right)});
  }
}

// Outlines, a row at a time.
struct SideBySide::Outlines {
  VectorRegister::Numbers distance = 1, across = 1e9f, width = 0, rise = 0;  // near nobody
  VectorRegister::Numbers neededGap;  // from the one that findNear was asked about

  void put(std::size_t i, const Outline& outline) {
    distance[i] = outline.distance;
    across[i] = outline.across;
    width[i] = outline.width;
    rise[i] = outline.rise;
  }

  // Notes the numbers of those that may hide `one`, or be hidden, and returns the end of the notes. None is needed when
  // the one behind stands above the other's head: the sooner, the steeper the camera looks down.
  [[gnu::target_clones("default", "avx2", "avx512f")]] static int* findNear(Outlines* row, const Outlines* end,
                                                                            int first, const Outline& one, int* near) {
    VectorRegister::Notes notes{first, near};
    for (; row != end; ++row) {
      const VectorRegister::Numbers apart = __builtin_elementwise_abs(row->distance - one.distance);
      const VectorRegister::Numbers gap =
          __builtin_elementwise_abs(row->across - one.across) * (row->distance + one.distance) / 2;
      const VectorRegister::Numbers rise = row->distance > one.distance ? VectorRegister::Numbers(one.rise) : row->rise;
      const VectorRegister::Numbers shareHidden = 1 - apart * rise;
      const VectorRegister::Numbers needed = shareHidden * neededWidth * (row->width + one.width) / 2;
      row->neededGap = needed;
      notes.add((needed > 0) & (gap < needed + 2 * farthest + rounding));
    }
    notes.write();
    return notes.end;
  }
};

// In a crowd of hundreds nearly all of them are too far apart.
void SideBySide::findPairs() {
  pairs.clear();
  outlines.assign(figures.size() / VectorRegister::count + 1, Outlines());
  near.resize(outlines.size() * VectorRegister::count);
  for (std::size_t i = 0; i < figures.size(); ++i)
    outlines[i / VectorRegister::count].put(i % VectorRegister::count, figures[i].outline);
  for (std::size_t i = 0; i + 1 < figures.size(); ++i) {
    const std::size_t row = i / VectorRegister::count;
    const int* const end = Outlines::findNear(&outlines[row], outlines.data() + outlines.size(),
                                              int(row * VectorRegister::count), figures[i].outline, near.data());
    for (const int* other = near.data(); other != end; ++other)
      if (*other > int(i)) addPair(int(i), *other);
  }
}

// One goes to the left and one to the right, as far as they hide each other.
void SideBySide::addPair(int first, int second) {
  const Figure &one = figures[std::size_t(first)], &other = figures[std::size_t(second)];
  const float gap = (other.outline.across - one.outline.across) * (one.outline.distance + other.outline.distance) / 2;
  const float shownGap = gap + other.aside - one.aside;
  const bool isLeft = (std::abs(gap) < level ? shownGap : gap) >= 0;
  const std::size_t row = std::size_t(second) / VectorRegister::count,
                    place = std::size_t(second) % VectorRegister::count;
  const float missing = outlines[row].neededGap[place] - (isLeft ? gap : -gap);
  if (missing > -2 * farthest) pairs.push_back({isLeft ? first : second, isLeft ? second : first, missing});
}
