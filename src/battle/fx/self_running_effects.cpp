#include "battle/fx/self_running_effects.h"

#include <algorithm>
#include <utility>

#include "core/assets/object_pool.h"
#include "core/sound/sound_manager.h"
#include "engine/audio/audio_source.h"
#include "engine/base/random.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/clock.h"
#include "engine/scene/layers.h"
#include "engine/scene/world.h"
#include "engine/view/renderer.h"

using namespace engine;

REGISTER(DelayHideObject)
REGISTER(EffactAlphFader)
REGISTER(RandomCreaeter)
REGISTER(ExplosionObject)

namespace {

constexpr int debrisLayer = 2;

Vec3 randomBetween(Vec3 least, Vec3 most) {
  return {randomFloat(least.x, most.x), randomFloat(least.y, most.y), randomFloat(least.z, most.z)};
}

}  // namespace

void DelayHideObject::hide() { object().setActive(false); }

// ---- EffactAlphFader

void EffactAlphFader::onStarted() {
  if (!fading.running()) setAlpha(startAlpha);
}

void EffactAlphFader::FadeTintColor() {
  fading.stop();
  if (!tintColorArray.empty()) fading = start(fade());
}

Sequence EffactAlphFader::fade() {
  setAlpha(tintColorArray[0]);
  for (std::size_t step = 1; step < std::min(timeArray.size(), tintColorArray.size()); ++step) {
    for (float passed = 0; passed < timeArray[step]; passed += gameClock().frameTime) {
      setAlpha(std::lerp(tintColorArray[step - 1], tintColorArray[step], passed / timeArray[step]));
      co_await nextFrame();
    }
    setAlpha(tintColorArray[step]);
  }
}

void EffactAlphFader::setAlpha(float alpha) {
  if (const Ref<Renderer> renderer = object().get<Renderer>())
    renderer->material().colors["_TintColor"] = {0.5f, 0.5f, 0.5f, alpha};
}

// ---- RandomCreaeter

void RandomCreaeter::onEnabled() {
  returnArrows();  // left over if the last use was interrupted
  stopAll();
  start(sendWaves());
  start(leaveInTime());
}

Sequence RandomCreaeter::sendWaves() {
  for (int wave = 0; wave < createCount && arrow; ++wave) {
    co_await seconds(createTime / float(createCount) * randomFloat(0.5f, 1));
    for (int left = randomInt(1, maxOnceCount); left > 0; --left) createArrow();
  }
}

Sequence RandomCreaeter::leaveInTime() {
  co_await seconds(totalTime);
  returnArrows();
  ObjectPool::Instance()->doDestroy(object());
}

void RandomCreaeter::createArrow() {
  const GameObject made = ObjectPool::Instance()->doInstantiate(arrow->object);
  if (!made) return;
  const Ref<BoxCollider> col = object().get<BoxCollider>();
  const Vec3 within = (col ? col->size() : Vec3(0)) * randomBetween({-0.3f, -0.7f, -0.3f}, Vec3(0.3f));
  const Range& r = createRange;
  made->setParent(object(), Keep::World);
  made->setPosition(object().position() + within - axis::up);
  made->setLocalRotation(fromEuler(randomBetween({r.xMin, r.yMin, r.zMin}, {r.xMax, r.yMax, r.zMax})));
  arrows.push_back({made, ObjectPool::useOf(made)});
}

void RandomCreaeter::returnArrows() {
  for (const PooledInstance& loan : std::exchange(arrows, {}))
    if (loan.arrow && ObjectPool::useOf(loan.arrow) == loan.use) ObjectPool::Instance()->doDestroy(loan.arrow);
}

// ---- ExplosionObject

void ExplosionObject::onStarted() {
  setLayersMeet(debrisLayer, debrisLayer, false);
  if (!Sounds.empty()) {
    const Ref<SoundClip> sound = Sounds[std::size_t(randomInt(0, int(Sounds.size())))];
    SoundManager::PlayAudioClip(playOnce(sound, object().position()), sound, true);  // at the player's volume
  }
  if (!Objcet) return;
  if (random) Num = randomInt(1, Num);
  for (int i = 0; i < Num; ++i) throwPiece();
}

void ExplosionObject::throwPiece() const {
  const Vec3 offset = randomBetween(Vec3(-postitionoffset), Vec3(postitionoffset)) / 10.f;
  const GameObject piece = copy(Objcet->object, Place{object().position() + offset, randomRotation()});
  destroyAfter(piece, LifeTimeObject);
  if (Scale >= 1) piece->setLocalScale(Vec3(float(randomInt(ScaleMin, Scale))));
  if (const Ref<Body> body = piece->get<Body>()) body->addForce(randomBetween(-Force, Force));
}
