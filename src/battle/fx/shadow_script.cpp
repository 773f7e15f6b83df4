#include "battle/fx/shadow_script.h"

#include "battle/fx/actor_node.h"
#include "core/assets/object_pool.h"
#include "core/base/by_object.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/view/things.h"

using namespace engine;

REGISTER(ShadowScript)
REGISTER(SkillEffect)

namespace {

constexpr float fadeIn = 1;          // seconds
constexpr float aboveFloor = 0.05f;  // height of markers on the ground

Vec3 onFloor(Vec3 point) { return {point.x, aboveFloor, point.z}; }

ByObject<ShadowScript> all;

GameObject prefab(const char* name) { return ObjectPool::Instance()->loadingprefabs->getPrefab(name); }

}  // namespace

ShadowScript* ShadowScript::of(const SceneObject& unit) { return all.of(unit); }
void ShadowScript::onAdded() { all.add(*this); }

void ShadowScript::InitShadow() {
  if (centerBone) return;
  const Ref<ActorNode> nodes = object().getInChildren<ActorNode>();
  centerBone = nodes ? nodes->GetNode(ActorNode::Type::ModelChest) : GameObject(object());
  restingHeight = std::max(centerBone->position().y - object().position().y, 1.f);
  figures.clear();
  for (const Ref<FigureRenderer>& figure : object().getAllInChildren<FigureRenderer>()) {
    if (figure->shadow == 0) continue;
    figure->shadowOnFloor = true;
    figures.push_back({figure, figure->object(), figure->sprite ? figure->sprite->cutoutSize() : Vec2(0)});
  }
  draw();
}

void ShadowScript::SetFloor(bool isNPC, bool isInitShadow) {
  InitShadow();
  hasBlob = isInitShadow;
  if (const GameObject ring = prefab(isNPC ? "crt_ring_y_00" : "crt_ring_b_00")) {
    destroy(teamFloorEff);
    teamFloorEff = copy(ring, object());
  }
  draw();
}

void ShadowScript::TurnOnShadow() {
  InitShadow();
  if (!shownSince) shownSince = gameClock().gameTime;
  draw();
}

void ShadowScript::TurnOffShadow() {
  shownSince.reset();
  draw();
}

// Updates shadow and ring. The shadow is full while the unit stands, and half as large when its chest is twice as high.
void ShadowScript::draw() {
  if (!centerBone) return;
  const float height = centerBone->position().y;
  const float share = restingHeight / std::max(height, restingHeight);
  const bool casts = shownSince && hasBlob && height >= 0;
  const float strength = casts ? share * clamp01(float(gameClock().gameTime - *shownSince) / fadeIn) : 0;
  for (const Figure& figure : figures) {
    if (!figure.renderer) continue;
    figure.renderer->shadow = strength;
    figure.renderer->shadowSize = share;
    figure.renderer->aside = aside_;
  }
  if (!teamFloorEff) return;
  teamFloorEff->setActive(shownSince.has_value());
  const Vec3 place = object().position() + aside_;
  teamFloorEff->setPosition({place.x, teamFloorEff->position().y, place.z});
}

Vec2 ShadowScript::figureSize() const {
  Vec2 largest{0};
  for (const Figure& figure : figures)
    if (figure.renderer) largest = max(largest, figure.size * Vec2(figure.object->scale()) / pictureUnits);
  return largest;
}

void SkillEffect::onStarted() {
  centerBone = object().findByName("Bip001 Spine1");
  if (!centerBone) return;
  skillEff = ObjectPool::Instance()->doInstantiate(prefab("maker_skill"));
  if (skillEff) skillEff->setParent(object());
}

void SkillEffect::onFrame() {
  if (skillEff && centerBone) skillEff->setPosition(onFloor(centerBone->position()));
}

void SkillEffect::onDestroyed() {
  if (const Ref<ObjectPool> pool = ObjectPool::Instance(); pool && skillEff) pool->doDestroy(skillEff);
}
