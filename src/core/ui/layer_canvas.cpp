#include "core/ui/layer_canvas.h"

#include <algorithm>

#include "engine/draw/painter.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(LayerCanvas)

namespace {

struct Hiding {
  Ref<Component> owner;
  std::vector<LayerCanvas::Layer> layers;
};
std::vector<Hiding> hidings;

}  // namespace

void LayerCanvas::setLayer(Layer layer) {
  layer_ = layer;
  setOrder(layer);
}

void LayerCanvas::onEnabled() {
  setOrder(layer_);
  Canvas::onEnabled();
}

void LayerCanvas::hide(const Component& owner, std::vector<Layer> layers) {
  show(owner);
  hidings.push_back({const_cast<Component*>(&owner), std::move(layers)});
}

void LayerCanvas::show(const Component& owner) {
  std::erase_if(hidings, [&owner](const Hiding& hiding) { return !hiding.owner || hiding.owner.get() == &owner; });
}

// Whether a cut-scene or the like hides the canvas. A canvas within another one is hidden with that one.
bool LayerCanvas::isHidden() const {
  if (rectangle().above()) return false;
  return std::ranges::any_of(hidings, [this](const Hiding& hiding) {
    return hiding.owner && hiding.owner->activeAndEnabled() && std::ranges::count(hiding.layers, layer_) > 0;
  });
}

void LayerCanvas::prepare(Painter& painter) const {
  Canvas::prepare(painter);
  if (isHidden()) painter.fade(0);
}

bool LayerCanvas::letsPointerIn() const { return Canvas::letsPointerIn() && !isHidden(); }
