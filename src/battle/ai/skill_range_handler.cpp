#include "battle/ai/skill_range_handler.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "core/object_pool.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/view/things.h"

using namespace engine;

REGISTER(SkillRangeHandler)

namespace {

constexpr float height = 0.1f;
constexpr float fadeSeconds = 0.2f;
constexpr float washShare = 0.4f;  // of the outline's strength: the page's print shows through

}  // namespace

void SkillRangeHandler::SetLine(float width, float length) {
  const float x = width / 2;
  bar->width = width;
  bar->points = {{0, 0, 0}, {0, 0, length}};
  edges->points = {{0, 0, 0}, {-x, 0, 0}, {-x, 0, length}, {x, 0, length}, {x, 0, 0}, {0, 0, 0}};
}

void SkillRangeHandler::SetCircle(float radius) {
  disc->radius = disc->width = rim->radius = radius;
  disc->angle = rim->angle = 360;
  edges->points.clear();
}

void SkillRangeHandler::SetFan(float degrees, float radius) {
  SetCircle(radius);
  if (degrees >= 360) return;
  const auto corner = [radius](float angle) { return aboutAxis(axis::up, angle) * axis::forward * radius; };
  disc->angle = rim->angle = degrees;
  edges->points = {corner(-degrees / 2), Vec3(0), corner(degrees / 2)};
}

void SkillRangeHandler::addRange(const GameObject& unit, float eulerY, bool isAimed) {
  attacker = unit;
  layer = object().getInParents<CanvasGroup>();
  turns = isAimed;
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
  const float front = turns ? StageAIHandler::of(attacker)->aniHandler->colliderZSize / 2 : 0;
  const Vec3 spot = attacker->position() + attacker->forward() * front;
  object().setPosition({spot.x, height, spot.z});
  object().setRotation(fromEuler(0, eulerY, 0));
}

void SkillRangeHandler::paint() {
  const float strength = color.a * opacity * (layer ? layer->alpha : 1);
  edges->color = color.withAlpha(strength);
  if (rim) rim->color = edges->color;
  if (bar) bar->color = color.withAlpha(strength * washShare);
  if (disc) disc->color = color.withAlpha(strength * washShare);
}
