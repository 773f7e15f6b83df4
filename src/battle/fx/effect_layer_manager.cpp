/*
 * Puts effects and models on the scene's layers, and shows or hides those layers in the main
 * camera. An object is visible according to the layer it was last moved to, while each toggle
 * changes one bit in the camera's mask. The interface elements of a side bypass the layers: their
 * parent is found through the battle's hub and made transparent, but stays active.
 */
#include "battle/fx/effect_layer_manager.h"

#include <array>

#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "engine/ui/canvas.h"
#include "engine/view/camera.h"

using namespace engine;
using LAYER = EffectLayerManager::LAYER;

namespace {

// Counted from the last enumerator, 8 + 1 = 9, so a layer added behind it has to replace it here.
constexpr int layers = EffectLayerManager::chain_attack_camera_effect + 1;

LAYER layerOfDoing(const GameObject& hero) {
  const StageAnimationHandler* const actions = StageAnimationHandler::of(hero);
  if (!actions || !actions->CheckPlayingAttackAndSkill()) return LAYER::default_effect;
  return actions->GetNowState() == ActorState::SKILL_CHAIN ? LAYER::chain_attack : LAYER::attack_skill_effect;
}

bool holdsModels(int index) {
  for (const LAYER layer : {LAYER::chain_attack, LAYER::light_set, LAYER::supermonster_parts})
    if (index == EffectLayerManager::indexOf(layer)) return true;
  return false;
}

// Judges each part by its own layer and also descends below parts that it leaves alone. For
// example, a part on light_set moves, but an effect on attack_skill_effect stays. A target other
// than the three model layers would be final, because the next call would no longer recognise the
// part.
void moveModel(SceneObject& part, int index) {
  if (holdsModels(part.layer)) part.layer = index;
  for (const auto& child : part.children()) moveModel(*child, index);
}

using SideLayer = GameObject (StageResourceManager::*)(bool isBlue) const;

void showSide(SideLayer layer, bool isBlue, bool isOn) {
  const Ref<StageResourceManager> hub = battle::hub();
  if (const GameObject side = hub ? (*hub.*layer)(isBlue) : nullptr)
    side->getOrAdd<CanvasGroup>()->alpha = isOn ? 1 : 0;
}

}  // namespace

EffectLayerManager& EffectLayerManager::getInstance() {
  static EffectLayerManager instance;
  return instance;
}

int EffectLayerManager::indexOf(LAYER layer) {
  // The names are looked up once, at the first call, so the scene's layers must be known by then.
  static const auto indexes = [] {
    std::array<int, layers> found;
    for (std::size_t i = 0; i < found.size(); ++i) found[i] = layerNamed(nameOf(LAYER(i)));
    return found;
  }();
  return indexes.at(layer);
}

void EffectLayerManager::setLayer(const GameObject& effect, LAYER layer) {
  if (effect) effect->setLayerOfTree(indexOf(layer));
}

void EffectLayerManager::setLayer(const GameObject& hero, const GameObject& effect, LAYER layer) {
  setLayer(effect, layer == default_effect ? layerOfDoing(hero) : layer);
}

void EffectLayerManager::setLayerChainAttack(const GameObject& effect, LAYER layer) {
  if (effect) moveModel(*effect, indexOf(layer));
}

void EffectLayerManager::toggleLayer(LAYER layer, bool isOn) {
  const Ref<CameraManager> rig = battle::camera();
  // Without a battle camera, the engine's main camera is changed, and there is no stored mask to
  // keep in step.
  if (const Ref<Camera> camera = rig ? rig->mainCamera : Camera::main()) camera->setLayerVisible(indexOf(layer), isOn);
  if (!rig) return;
  // Also changes the mask that is restored after power saving.
  LayerMask& usual = rig->defaultMainCameraCullingMask;
  // With index 3 the bit is 8: hiding the layer turns a mask of 12 into 4, and showing it restores
  // 12.
  const LayerMask bit = LayerMask(1) << indexOf(layer);
  usual = isOn ? usual | bit : usual & ~bit;
}

void EffectLayerManager::toggleAll(bool isOn) {
  for (int layer = 0; layer < layers; ++layer) toggleLayer(LAYER(layer), isOn);
}

void EffectLayerManager::toggleSkillLayer(bool isBlue, bool isOn) {
  showSide(&StageResourceManager::getEffect2dSkillParent, isBlue, isOn);
  showSide(&StageResourceManager::getSkillRangeParent, isBlue, isOn);
}

void EffectLayerManager::toggleDamageLayer(bool isBlue, bool isOn) {
  showSide(&StageResourceManager::getEffect2dDamageParent, isBlue, isOn);
}

void EffectLayerManager::toggleHPGaugeLayer(bool isBlue, bool isOn) {
  showSide(&StageResourceManager::getHeroHPCanvasParent, isBlue, isOn);
}
