#include "engine/view/renderer.h"

#include "engine/scene/active_list.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(Renderer)

namespace {

ActiveList<Renderer> all;

}  // namespace

Material& Renderer::material() {
  if (!own_) own_ = sharedMaterial ? sharedMaterial->copied() : std::make_unique<Material>();
  return *own_;
}

void Renderer::setMaterial(const Ref<Material>& shared) {
  sharedMaterial = shared;
  own_.reset();
}

void Renderer::onEnabled() { all.join(*this); }
void Renderer::onDisabled() { all.leave(*this); }

void Renderer::showAll(Diorama& diorama, const CameraView& view, LayerMask layers) {
  all.walk([&](const Renderer& renderer) {
    if (isIn(layers, renderer.object().layer)) renderer.show(diorama, view);
  });
}

Coloring Renderer::coloring() const {
  Coloring result = shownMaterial() ? shownMaterial()->coloring() : Coloring();
  result.tint = result.tint * color;
  return result;
}

}  // namespace engine
