/*
 * Passes the events of a unit's animation clips on and changes the materials of its model.
 * onCreated gathers the renderers and remembers the shader; the later shading works on that list
 * and skips renderers that are gone. Throws, hits and buffs go to the installed manager with this
 * component as the actor, while weapon visibility, scale and shading are handled here. The flash
 * of a hit and the blinking by hit points are separate sequences, each with its own handle, so one
 * can be stopped without the other.
 */
#include "battle/fx/actor_fx_event.h"

#include <algorithm>
#include <cmath>

#include "battle/fx/actor_fx_event_manager.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/assets/loading_prefabs.h"
#include "core/assets/object_pool.h"
#include "data/tables/stage_unit_script.h"
#include "engine/data/template.h"
#include "engine/motion/clip.h"
#include "engine/scene/clock.h"
#include "engine/view/renderer.h"

using namespace engine;

REGISTER(ActorFxEvent)

namespace {

// Parameters of the dead shader, which adds this colour by this amount.
const std::string addColor = "_AddColor", flashAmount = "_FlashAmount";

constexpr Color hitByHero{0.5764706f, 0.03529412f, 0.03529412f, 1}, hitByMonster{1, 0.8980392f, 0.69803923f, 1};
constexpr float flashPeak = 0.5f;
constexpr float flashRise = 0.1f;  // seconds; falls in the same time
constexpr float blinkRise = 0.5f;
constexpr float tintAmount = 0.17f;

// Tint of a boss's part by its remaining hit points. The first band that matches is used.
struct Band {
  int upToPercent;
  Color color;
  bool blinks;
};
constexpr Color yellow{1, 0.6f, 0, 1}, red{1, 0, 0, 1};
// Must stay in rising order, because SetHPShader takes the first match: at 25 percent the band of
// 10 fails and the steady red of 30 is used.
constexpr Band bands[] = {
    {10, red.withAlpha(0), true}, {30, red, false}, {50, yellow.withAlpha(0), true}, {70, yellow, false}};

// Objects below these belong to an item's glow, not to the model.
constexpr std::string_view effectTags[] = {"TagHeroEffectR", "TagHeroEffectL", "TagItemEffectR", "TagItemEffectL"};

bool isUnderEffectTag(const SceneObject& part, const SceneObject& model) {
  for (const SceneObject* o = &part; o && o != &model; o = o->parent().get())
    if (std::ranges::find(effectTags, o->name) != std::end(effectTags)) return true;
  return false;
}

// Triangle wave: rises from 0 to `flashPeak` in `rise` seconds, falls in the same time, and repeats.
float triangle(float time, float rise) { return flashPeak * (1 - std::abs(std::fmod(time / rise, 2.f) - 1)); }

void tint(Renderer& renderer, Color color, float amount) {
  Material& material = renderer.material();
  material.shader = LoadingPrefabs::GetDeadShader();
  material.colors[addColor] = color;
  material.floats[flashAmount] = amount;
}

IActorFxEventManager& manager() { return ActorFxEventManager::getInstance(); }

}  // namespace

void ActorFxEvent::onCreated() {
  // Has to run first. The shader of the front renderer, the body if there is one, is what
  // restore() later gives to every renderer.
  findRenderers();
  if (!charRenderer.empty()) shader = charRenderer.front()->material().shader;
}

// Clears a flash that a revived or reused unit may still have.
void ActorFxEvent::onEnabled() { ReturnShader(); }

// Collects the model's renderers, except those of a boss's parts: these have an ActorFxEvent of their own, so the
// boss's flash leaves their tint alone.
void ActorFxEvent::findRenderers() {
  // The name without the suffix of a copy: "m01(Clone)" becomes "m01". A name without the suffix
  // stays whole, since substr then runs to the end.
  const std::string model = object().name.substr(0, object().name.find("(Clone)"));
  for (const Ref<Renderer>& renderer : object().getAllInChildren<Renderer>(SceneObject::Search::ActiveOnly)) {
    const SceneObject& part = renderer->object();
    if (isUnderEffectTag(part, object()) || part.getInParents<ActorFxEvent>() != this) continue;
    const bool isBody = &part == &object() || part.name == model;
    charRenderer.insert(isBody ? charRenderer.begin() : charRenderer.end(), renderer);
    if (isBody)
      actorrenderer = renderer;
    else
      weaponerenderers.push_back(renderer);
  }
}

GameObject ActorFxEvent::GetFxEffectPrefab(int index) const {
  if (index < 0 || index >= GetFxEffectPrefabCount() || !_fxEffects[std::size_t(index)]) return {};
  return _fxEffects[std::size_t(index)]->object;
}

GameObject ActorFxEvent::GetFxEffectPrefab(const std::string& name) {
  return ObjectPool::Instance()->loadingprefabs->getPrefab(name);
}

void ActorFxEvent::showEffectOn(const GameObject& unit, int index) const {
  if (FxEffectUtil::AreEffectsShown()) FxEffectUtil::MakeFxEffectAtActorNode(GetFxEffectPrefab(index), unit);
}

const Units& ActorFxEvent::getTargets() const {
  static const Units nobody;
  return _targets ? *_targets : nobody;
}

// ---- Events of clips

void ActorFxEvent::FxEffectEvent(int index) {
  if (!IsSkipEffect) showEffectOn(object(), index);
}

void ActorFxEvent::ThrowEvent(int index) { manager().ThrowEvent(*this, index, false); }
void ActorFxEvent::ThrowBuffEvent(int index) { manager().ThrowEvent(*this, index, true); }
void ActorFxEvent::ThrowAheadEvent(int index) { manager().ThrowAheadEvent(*this, index, false); }
void ActorFxEvent::ThrowAheadBuffEvent(int index) { manager().ThrowAheadEvent(*this, index, true); }
void ActorFxEvent::DamageEvent(int index) { manager().DamageEvent(*this, index); }
void ActorFxEvent::DamageEventNRD(int index) { manager().DamageEventNRD(*this, index); }
void ActorFxEvent::TargetEvent(int index) { manager().TargetEvent(*this, index); }
void ActorFxEvent::ExplosionDamageEvent(int index) { manager().ExplosionDamageEvent(*this, index); }
void ActorFxEvent::Buff() { manager().Buff(*this); }

void ActorFxEvent::PickOffItem(int isPickOff) {
  // The parts are looked up once and again only while one is missing. The item's parent must be
  // read now, before the manager hangs the item on mainBone; otherwise there would be no way back
  // to the hand.
  if (!mainBone || !item) {
    mainBone = object().findByName("main", SceneObject::Search::ActiveOnly);
    item = object().findByName("w001", SceneObject::Search::ActiveOnly);
    itemEquipParent = item ? item->parent() : nullptr;
  }
  const Ref<StageUnitStatus> status = object().get<StageUnitStatus>();
  const int id = status && status->getUnit() ? status->getUnit()->id : 0;
  manager().PickOffItem(isPickOff, id, mainBone, item, itemEquipParent);
}

void ActorFxEvent::ProjectileActive(int active) {
  // Only 1 shows the weapons; other values hide them. The body isn't in this list and stays
  // visible.
  for (const Ref<Renderer>& weapon : weaponerenderers)
    if (weapon) weapon->setEnabled(active == 1);
}

void ActorFxEvent::TurnOnRenderer() { object().setLocalScale(Vec3(1)); }
// Scaling to 0 hides everything below the object too and leaves the renderers' own switches as
// ProjectileActive set them.
void ActorFxEvent::TurnOffRenderer() { object().setLocalScale(Vec3(0)); }

// ---- Looks

void ActorFxEvent::SetDeadShader() {
  for (const Ref<Renderer>& renderer : charRenderer)
    if (renderer) renderer->material().shader = LoadingPrefabs::GetDeadShader();
}

void ActorFxEvent::ReturnShader() {
  coFlash.stop();
  for (const Ref<Renderer>& renderer : charRenderer)
    if (renderer) restore(*renderer);
}

void ActorFxEvent::restore(Renderer& renderer) const {
  Material& material = renderer.material();
  material.shader = shader;
  // The amount is reset only if the material already has it, so none is added to an untouched
  // material.
  if (float* amount = material.floats.find(flashAmount)) *amount = 0;
}

void ActorFxEvent::SetDamageShader(bool isHero) {
  // A new hit during a flash starts it again from 0 instead of running two sequences on the same
  // materials.
  coFlash.stop();
  coFlash = start(flash(isHero));
}

Sequence ActorFxEvent::flash(bool isHero) {
  for (const Ref<Renderer>& renderer : charRenderer)
    if (renderer) tint(*renderer, isHero ? hitByHero : hitByMonster, 0);
  // Lasts 0.2 seconds: the amount is 0.25 after 0.05 seconds, peaks at 0.5 after 0.1 and is back
  // near 0 at the end.
  for (float time = 0; time < 2 * flashRise; time += gameClock().frameTime) {
    for (const Ref<Renderer>& renderer : charRenderer)
      if (renderer) renderer->material().floats[flashAmount] = triangle(time, flashRise);
    co_await nextFrame();
  }
  ReturnShader();
}

// Works on the front renderer only. At 0 hit points the blinking stops and the model's own shader
// returns.
void ActorFxEvent::SetHPShader(int cur, int max) {
  if (charRenderer.empty() || !charRenderer.front()) return;
  if (cur <= 0) {
    coSetHPBlinkShader.stop();
    return restore(*charRenderer.front());
  }
  // Multiplying in double avoids integer overflow and rounding. For 20 of 40, 2000 is above 400
  // and 1200 but not above 2000, so the band of 50 matches. For 30 of 40 none does, and the look
  // is left as it is.
  const Band* band =
      std::ranges::find_if(bands, [=](const Band& b) { return 100.0 * cur <= double(max) * b.upToPercent; });
  if (band == std::end(bands)) return;
  tint(*charRenderer.front(), band->color, tintAmount);
  // A blink that is already running goes on, so repeated hits change its colour but don't set its
  // rhythm back to the start.
  if (!band->blinks)
    coSetHPBlinkShader.stop();
  else if (!coSetHPBlinkShader.running())
    coSetHPBlinkShader = start(blink());
}

Sequence ActorFxEvent::blink() {
  // Has no end of its own: it runs until its handle is stopped or the renderer is gone. One blink
  // takes a second.
  for (float time = 0; charRenderer.front(); time += gameClock().frameTime) {
    charRenderer.front()->material().floats[flashAmount] = triangle(time, blinkRise);
    co_await nextFrame();
  }
}
