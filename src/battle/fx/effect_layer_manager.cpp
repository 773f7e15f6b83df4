#include "battle/fx/effect_layer_manager.h"

#include "engine/base/fields.h"
#include "engine/scene/layers.h"
#include "engine/view/camera.h"

using namespace engine;

EffectLayerManager& EffectLayerManager::getInstance() {
  static EffectLayerManager instance;
  return instance;
}

void EffectLayerManager::toggleLayer(LAYER layer, bool isOn) {
  const int index = layerNamed(nameOf(layer));
  const Ref<Camera> camera = Camera::main();
  if (camera && index >= 0) camera->setLayerVisible(index, isOn);
}
