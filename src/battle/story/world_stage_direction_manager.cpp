/*
 * Builds the models of all scenery events ahead of time and plays them when their section starts.
 * SetWorldSectionDirection() has to run first: it collects the events that the other calls go
 * through and gives each its models. The manager only picks the events of a section; each event
 * then runs its own sequence, so several can play at once. Models are hidden when they have
 * finished and replaced at the next build.
 */
#include "battle/story/world_stage_direction_manager.h"

#include "battle/fx/shadow_script.h"
#include "battle/terrain/knock_down_object_handler.h"
#include "core/assets/object_pool.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(WorldStageDirectionManager)
REGISTER(WorldStageDirectionObject)

namespace {

constexpr float pillarFallTime = 1.3f;  // seconds until it hits the ground
constexpr float vineDelay = 3;
constexpr float vineSpeed = 0.35f;

// Adds a model to `parent`. If either is missing, logs a warning and returns nullptr.
GameObject hang(const std::string& model, const GameObject& parent, Vec3 position, Vec3 degrees) {
  const GameObject prefab = ObjectPool::Instance()->loadingprefabs->getPrefab(model);
  if (!prefab || !parent) {
    logWarning("the scenery goes without its " + model);
    return {};
  }
  const GameObject made = copy(prefab, parent);
  made->setLocalPosition(position);
  made->setLocalRotation(fromEuler(degrees));
  made->setActive(true);
  return made;
}

// Plays a clip and returns its seconds.
float play(const GameObject& model, std::string_view name, Wrap wrap, float speed = 1) {
  const Ref<ClipPlayer> player = model->getInChildren<ClipPlayer>();
  const Ref<ClipState> clip = player->state(name);
  clip->wrap = wrap;
  clip->speed = speed;
  player->play(name);
  // Playing slower takes longer: a clip of 2 seconds at speed 0.35 lasts about 5.7.
  return clip->length() / speed;
}

}  // namespace

Sequence WorldStageDirectionManager::SetWorldSectionDirection() {
  // An event object that is inactive at this moment gets no models and never starts.
  directionObjs = object().getAllInChildren<WorldStageDirectionObject>(SceneObject::Search::ActiveOnly);
  for (const Ref<WorldStageDirectionObject>& direction : directionObjs) co_await SettingDirection(direction);
}

// Removes the last battle's models, because a repeated battle keeps the scene.
Sequence WorldStageDirectionManager::SettingDirection(Ref<WorldStageDirectionObject> direction) {
  destroy(direction->subObj);
  destroy(direction->mainObj);

  if (direction->directionType == PILLAR) {
    direction->mainObj = hang("forest_pillar_001", direction->object(), Vec3(0), Vec3(0));
    if (direction->mainObj) direction->mainObj->add<KnockDownObjectHandler>();
  } else if (direction->directionType == VINE) {
    direction->mainObj = hang("jungle_vine", direction->object(), Vec3(0, 4, 0), Vec3(0, 90, 0));
    co_await nextFrame();
    // Null if hang() found no prefab for the vine.
    if (const GameObject vine = direction->mainObj) {
      // Hung on a bone, the monster follows the vine's motion. If the bone is missing, hang()
      // returns nullptr and the vine swings alone.
      direction->subObj = hang("amazonh", GetBone(vine->find("main"), "Bone011"), Vec3(0), Vec3(0, 0, -90));
      if (direction->subObj) direction->subObj->add<ShadowScript>()->TurnOnShadow();  // puts its shadow on the ground
      // The vine stays out of sight until its event starts, and the monster with it, being below
      // it. A pillar stays visible, since it stands there before it falls.
      vine->setActive(false);
    }
  }
  co_await nextFrame();
}

GameObject WorldStageDirectionManager::GetBone(const GameObject& from, std::string_view name) {
  // The search begins with the first child, so `from` itself is never the result.
  GameObject bone = from ? from->child(0) : nullptr;
  while (bone && bone->name != name) bone = bone->child(0);
  return bone;
}

void WorldStageDirectionManager::StartWorldSectionDirection(int section) const {
  for (const Ref<WorldStageDirectionObject>& direction : directionObjs)
    if (direction->sectionNo == section) direction->StartDirection();
}

void WorldStageDirectionManager::stopDirections() const {
  for (const Ref<WorldStageDirectionObject>& direction : directionObjs) direction->stopAll();
}

void WorldStageDirectionObject::StartDirection() {
  object().setActive(true);
  if (!mainObj) return;
  if (directionType == WorldStageDirectionManager::PILLAR) start(PlayPillarDirection());
  if (directionType == WorldStageDirectionManager::VINE) start(PlayVineDirection());
}

// The hit is tested once, 1.3 seconds into the fall. For a clip of 3 seconds, 1.7 remain before
// the pillar is hidden. `delayTime` counts only here; a vine has its own fixed delay.
Sequence WorldStageDirectionObject::PlayPillarDirection() {
  co_await seconds(float(delayTime));
  const float length = play(mainObj, "death", Wrap::hold);
  co_await seconds(pillarFallTime);
  mainObj->get<KnockDownObjectHandler>()->CheckCollision();
  co_await seconds(length - pillarFallTime);
  mainObj->setActive(false);
}

Sequence WorldStageDirectionObject::PlayVineDirection() {
  co_await seconds(vineDelay);
  mainObj->setActive(true);
  // The monster's clip loops because the vine's single swing decides when the event ends.
  if (subObj) play(subObj, "come", Wrap::loop);
  co_await seconds(play(mainObj, "loop", Wrap::once, vineSpeed));
  mainObj->setActive(false);
}
