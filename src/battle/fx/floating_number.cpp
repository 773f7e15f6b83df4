#include "battle/fx/floating_number.h"

#include <cmath>

#include "battle/chain/cinema_play.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_node.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/fx_effect_util.h"
#include "core/assets/object_pool.h"
#include "engine/motion/animator.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(FloatingNumber)
REGISTER(DamageFontHandler)
REGISTER(MissFontHandler)
REGISTER(StrengthFontHandler)

namespace {

constexpr float lifetime = 2;  // seconds at most; a number that has faded is removed earlier
constexpr int smallDamage = 50;
constexpr float smallScale = 0.7f;
constexpr Vec2 scatter{110, 48};     // units of the screen
constexpr float chainSpread = 1.8f;  // because all hits of a chain attack are shown at once
constexpr float largeScale = 1.5f, besideLarge = 84;
constexpr float aboveChest = 1, aboveFeet = 2;

// Returns the next offset within `scatter`. Offsets are evenly distributed, and each is far from the last few, so that
// quick hits don't cover each other.
Vec3 nextScatter() {
  static Vec2 share{0.5f, 0};
  share = glm::fract(share + Vec2(0.755f, 0.57f));
  return {(share.x - 0.5f) * scatter.x, share.y * scatter.y, 0};
}

// Moves the numbers of large units to the sides, because they would cover the unit's face and gauge.
Vec3 clearOf(const SceneObject& unit, Vec3 offset) {
  if (unit.scale().y < largeScale) return offset;
  return {offset.x + std::copysign(besideLarge, offset.x), offset.y - scatter.y, 0};
}

}  // namespace

void FloatingNumber::onCreated() {
  place = object().getOrAdd<Rectangle>();
  animator = object().getInChildren<Animator>();
  group = animator->object().getOrAdd<CanvasGroup>();
  digits = object().getInChildren<Text>();
  ownColor = digits->color();
}

// Shows a number below 1 as a white "0".
void FloatingNumber::setNumber(int number, const char* sign, float scale) {
  digits->setText(number < 1 ? "0" : sign + std::to_string(number));
  digits->setColor(number < 1 ? Color{1, 1, 1, 1} : ownColor);
  digits->object().setLocalScale(Vec3(scale));
}

void FloatingNumber::follow(const GameObject& anchor, float height, Vec3 randomPos, bool isChainSkill) {
  following = {anchor, height, isChainSkill};
  object().setLocalScale(Vec3(1));
  animator->unscaled = isChainSkill;
  animator->setTrigger("On");
  following.start = spot();
  place->setShift(Vec2(0));
  object().setPosition(Vec3(following.start, 0) + randomPos);
}

// Follows the unit by `setShift`, because that is far cheaper than a new position, and there can be hundreds of
// numbers.
void FloatingNumber::onFrameEnd() {
  following.age += following.isChainSkill ? gameClock().realFrameTime : gameClock().frameTime;
  const bool hasFaded = group->alpha <= 0 && animator->normalizedTime() >= 1;
  const bool isAlone = !following.anchor || (endsWithAnchor && !following.anchor->active());
  if (isAlone || hasFaded || following.age >= lifetime) return ObjectPool::Instance()->doDestroy(object());
  place->setShift(spot() - following.start);
}

Vec2 FloatingNumber::spot() const {
  const Vec3 point = following.anchor->position() + axis::up * following.height;
  const Ref<CinemaPlay> cinema = following.isChainSkill ? FxEffectUtil::GetCinemaPlay() : nullptr;
  const CameraManager& rig = *battle::camera();
  return Vec2(cinema ? cinema->GetUICameraPos(point) : rig.getUICameraPos(point));
}

void DamageFontHandler::Show(int number, const GameObject& unit, bool isChainSkill) {
  setNumber(number, "", number < smallDamage ? smallScale : 1);
  const Ref<ActorNode> nodes = unit->getInChildren<ActorNode>();
  const Vec3 offset = nextScatter() * (isChainSkill ? chainSpread : 1);
  follow(nodes ? nodes->GetNode(ActorNode::Type::ModelChest) : unit, aboveChest, clearOf(*unit, offset), isChainSkill);
}

void MissFontHandler::Show(const GameObject& unit) {
  endsWithAnchor = true;
  follow(unit, aboveFeet, Vec3(0), false);
}

void StrengthFontHandler::Show(int number, const GameObject& unit) {
  setNumber(number, "+", 1);
  follow(unit, aboveFeet, Vec3(0), false);
}
