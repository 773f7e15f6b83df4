#include "engine/view/renderer.h"

#include "engine/scene/active_list.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/showcase.h"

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
    if (isIn(layers, renderer.object().layer) && !Showcase::around(renderer.object())) renderer.show(diorama, view);
  });
}

Vec3 Renderer::worldOrigin() const {
  const Ref<Showcase> showcase = Showcase::around(object());
  return showcase ? showcase->object().position() : Vec3(0);
}

Coloring Renderer::coloring() const {
  Coloring result = shownMaterial() ? shownMaterial()->coloring() : Coloring();
  result.tint = result.tint * color;
  return result;
}

}  // namespace engine
