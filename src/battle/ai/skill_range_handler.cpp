#include "battle/ai/skill_range_handler.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/view/things.h"

using namespace engine;

REGISTER(SkillRangeHandler)

namespace {

constexpr Color blueRangeColor = Color::rgb(0x4059D0, 138 / 255.f);
constexpr Color redRangeColor = Color::rgb(0xD04040, 138 / 255.f);
constexpr float insideOpacity = 0.35f;  // as a share of the outline's; low, so that the floor shows through
constexpr float height = 0.1f;
constexpr float fadeSeconds = 0.2f;

}  // namespace

void SkillRangeHandler::SetLine(float width, float length) {
  const float x = width / 2;
  bar->width = width;
  bar->points = {{0, 0, 0}, {0, 0, length}};
  edges->points = {{0, 0, 0}, {-x, 0, 0}, {-x, 0, length}, {x, 0, length}, {x, 0, 0}, {0, 0, 0}};
}

void SkillRangeHandler::SetFan(float degrees, float radius) {
  disc->radius = disc->width = rim->radius = radius;
  disc->angle = rim->angle = std::min(degrees, 360.f);
  const auto corner = [radius](float angle) { return aboutAxis(axis::up, angle) * axis::forward * radius; };
  edges->points.clear();
  if (degrees < 360) edges->points = {corner(-degrees / 2), Vec3(0), corner(degrees / 2)};
}

void SkillRangeHandler::SetTeam(bool isBlue) { color = isBlue ? blueRangeColor : redRangeColor; }

void SkillRangeHandler::addRange(const GameObject& unit, float eulerY, bool isAimed) {
  attacker = unit;
  layer = object().getInParents<CanvasGroup>();
  beginsAtFront = isAimed;
  isLeaving = false;
  opacity = 0;
  place(eulerY);
  paint();
}

void SkillRangeHandler::turnOff() {
  attacker = nullptr;
  ObjectPool::Instance()->doDestroy(object());
}

void SkillRangeHandler::onFrame() {
  opacity = clamp01(opacity + (isLeaving ? -1 : 1) * gameClock().frameTime / fadeSeconds);
  if (isLeaving && opacity == 0) return turnOff();
  if (!isLeaving) follow();
  paint();
}

void SkillRangeHandler::follow() {
  if (const StageAIHandler* ai = StageAIHandler::of(attacker)) place(ai->aniHandler->GetEulerY());
}

void SkillRangeHandler::place(float eulerY) {
  const float front = beginsAtFront ? StageAIHandler::of(attacker)->aniHandler->colliderZSize / 2 : 0;
  const Vec3 spot = attacker->position() + attacker->forward() * front;
  object().setPosition({spot.x, height, spot.z});
  object().setRotation(fromEuler(0, eulerY, 0));
}

void SkillRangeHandler::paint() {
  const Color shown = color.withAlpha(color.a * opacity * (layer ? layer->alpha : 1));
  const Color inside = shown.withAlpha(shown.a * insideOpacity);
  edges->color = shown;
  if (rim) rim->color = shown;
  if (bar) bar->color = inside;
  if (disc) disc->color = inside;
}
