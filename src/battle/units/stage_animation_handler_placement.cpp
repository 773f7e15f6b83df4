// Teleports, summoned units and the size of units. The map stays at the origin, so positions on it are positions in the
// world.
#include <algorithm>
#include <optional>
#include <utility>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/movement_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/loading/placement_manager.h"
#include "battle/units/ground.h"
#include "battle/units/stage_animation_handler.h"
#include "core/base/mathfx.h"
#include "data/tables/buff_kind.h"
#include "engine/physics/body.h"
#include "engine/scene/clock.h"

using namespace engine;
using enum Unit::BUFF_POSITION;
using Actor = StageAnimationHandler::Actor;

namespace {

// Degrees to the right of the unit's direction.
constexpr std::array<float, 9> summonAngles{90, 45, 30, 22, 18, 15, 12, 11, 10};
constexpr auto teleportAngles = [] {
  std::array<float, 36> angles{};
  for (std::size_t i = 0; i < angles.size(); ++i) angles[i] = 90 / float(i / 4 + 1) + 90 * float(i % 4);
  return angles;
}();
constexpr int farthestSummon = 4;  // largest distance from the caster or the target

// The tables of an untrusted server may contain higher values, which would block the game for seconds.
constexpr int mostSummons = 50;
constexpr float farthestTeleport = 100;

constexpr float leastBodyFactor = 0.3f, greatestBodyFactor = 2.5f;
constexpr float bodyChangeTime = 0.5f;  // seconds

// Returns the first free place on a circle. Tries the angles in the order in which `draw` picks them. Recorded battles
// depend on exactly these draws; some seeds draw negative numbers.
template <std::size_t count, class Accept>
std::optional<Vec3> findOnCircle(const StageAnimationHandler& unit, Vec3 center, int radius,
                                 std::array<float, count> angles, int (*draw)(int, int), const Accept& accepts) {
  const Ref<StagePlayController> battle = battle::play();
  if (!battle) return {};
  for (int left = int(count); left > 0; --left) {
    const auto drawn = angles.begin() + std::abs(draw(0, left - 1));
    const Vec3 candidate = center + turned(unit.object().forward(), *drawn) * float(radius);
    if (battle->IsEmptyPosition(candidate, unit.colliderZSize) && accepts(candidate)) return candidate;
    std::shift_left(drawn, angles.begin() + left, 1);
  }
  return {};
}

// Returns the farthest free place, at most `dist` away.
Vec3 getTeleportPos(const StageAnimationHandler& unit, float dist) {
  const Vec3 here = unit.object().position();
  for (int radius = truncated(std::min(dist, farthestTeleport)); radius >= 1; --radius)
    if (const auto place = findOnCircle(unit, here, radius, teleportAngles, randomInt, [](Vec3) { return true; }))
      return *place;
  return here;
}

// Returns the nearest free place around `center`.
Vec3 getSummonRandomPos(const StageAnimationHandler& unit, Vec3 center, const Units& summonList) {
  const auto isApart = [&summonList](Vec3 place) {
    return summonList.empty() || std::ranges::any_of(summonList, [place](const Actor& summon) {
             return summon && lengthSquared(summon->position() - place) >= 1;
           });
  };
  for (int radius = 1; radius <= farthestSummon; ++radius)
    if (const auto place = findOnCircle(unit, center, radius, summonAngles, Mathfx::Range, isApart)) return *place;
  return center;
}

struct Spot {
  Vec3 position;
  Quat rotation;
};

Spot summonSpot(const StageAnimationHandler& unit, Unit::BUFF_POSITION posType, const SceneObject& caster,
                const Units& summonList) {
  const Actor& target = unit.aihandler->target;
  if (posType == TARGET_RANDOM && target)
    return {getSummonRandomPos(unit, target->position(), summonList),
            lookAlong(target->position() - caster.position())};
  if (posType == TARGET_RANDOM || posType == ATTACKER_RANDOM)
    return {getSummonRandomPos(unit, caster.position(), summonList), caster.rotation()};
  return {unit.object().position(), noRotation};
}

void summonDontMove(StageAnimationHandler& unit) {
  unit.aihandler->stopMoveToTargetPhycis();
  if (unit.rigid) {
    unit.rigid->velocity = Vec3(0);
    unit.rigid->frozen = Body::Everything;
  }
  ++unit.isCantMove;
  unit.updateDebuff();
}

void setSize(StageAnimationHandler& unit, float size) {
  unit.object().setLocalScale(Vec3(size));
  unit.setColliderSize();
  unit.aihandler->ScalingNavMesh();
}

}  // namespace

void StageAnimationHandler::teleport(float dist) {
  Command::send(object(), commands::Placement{getTeleportPos(*this, dist)});
}

void StageAnimationHandler::commandSetLocalPosition(const commands::Placement& placement) {
  aihandler->Warp(placement.place);
}

Units StageAnimationHandler::playSummon(int id, int count, Unit::BUFF_POSITION posType, const Actor& attacker) {
  const Actor caster = attacker ? attacker : Actor(object());
  Units summons;
  for (int i = 0; i < std::min(count, mostSummons) && resourcemanager; ++i) {
    const Spot spot = summonSpot(*this, posType, *caster, summons);
    const Actor summon = resourcemanager->placementmanager->InitSummonObject(id, flattened(spot.position),
                                                                             spot.rotation, object(), caster);
    if (!summon) break;
    summons.push_back(summon);
    if (posType == TARGET) summonDontMove(*this);
  }
  return summons;
}

void StageAnimationHandler::releaseSummonHolds(int count) {
  if (count <= 0 || isCantMove <= 0) return;
  isCantMove = std::max(isCantMove - count, 0);
  if (isCantMove == 0 && rigid) {
    rigid->frozen = Body::PositionY | Body::Rotations;
    rigid->velocity = Vec3(0);
  }
  updateDebuff();
}

// Also restarts a change of size, which is interrupted when the unit is hidden.
void StageAnimationHandler::onEnabled() {
  if (isCharging || isPushing) SetVelocityZero();  // charges and pushes end when the unit is hidden
  isCharging = isPushing = false;
  if (coBodyChange) bodyChange();
}

void StageAnimationHandler::bodyChange() {
  const float factor = 1 + buffHandler->getBuffValue(Unit::BUFF_KIND::BUFF_BODY_CHANGE);
  const float size = std::clamp(factor, leastBodyFactor, greatestBodyFactor) * ownSize;
  std::exchange(coBodyChange, {}).stop();
  if (!object().activeInTree()) return setSize(*this, size);
  coBodyChange = start(playBodyChange(object().localScale().x, size));
}

Sequence StageAnimationHandler::playBodyChange(float beforeSize, float afterSize) {
  for (float part = 0; part < 1;) {
    part += gameClock().frameTime / bodyChangeTime;
    setSize(*this, part < 1 ? lerp(beforeSize, afterSize, part) : afterSize);
    co_await nextFrame();
  }
  coBodyChange = {};
}
