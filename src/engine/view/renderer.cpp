#include "engine/view/renderer.h"

#include <algorithm>

namespace engine {

REGISTER(Renderer)

namespace {

std::vector<Renderer*> all;  // in the order of becoming active, so that pictures repeat

}  // namespace

Material& Renderer::material() {
  if (!own_) own_ = sharedMaterial ? sharedMaterial->copied() : std::make_unique<Material>();
  return *own_;
}

void Renderer::setMaterial(const Ref<Material>& shared) {
  sharedMaterial = shared;
  own_.reset();
}

void Renderer::onEnabled() { all.push_back(this); }
void Renderer::onDisabled() { std::erase(all, this); }
const std::vector<Renderer*>& Renderer::visible() { return all; }

Coloring Renderer::coloring() const {
  Coloring result = own_ ? own_->coloring() : sharedMaterial ? sharedMaterial->coloring() : Coloring();
  result.tint = result.tint * color;
  return result;
}

}  // namespace engine
