// Base class of the components that draw something in the world.
#pragma once

#include "engine/draw/camera_view.h"
#include "engine/draw/diorama.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "engine/view/material.h"

namespace engine {

class Renderer : public Component {
  COMPONENT(Renderer, Component)

  Ref<Material> sharedMaterial;
  Color color{1, 1, 1, 1};
  FIELDS(sharedMaterial, color)

  // Returns the renderer's own material, which is copied from the shared one on first use.
  Material& material();
  void setMaterial(const Ref<Material>& shared);

  // Adds the renderer's things to what a camera sees. `showAll` calls this for all active renderers on the given
  // layers, except those in a showcase.
  virtual void show(Diorama&, const CameraView&) const {}
  static void showAll(Diorama& diorama, const CameraView& view, LayerMask layers);

  void onEnabled() override;
  void onDisabled() override;

 protected:
  Coloring coloring() const;
  // Origin for positions that a renderer remembers, such as those of particles: when a showcase moves, they move along.
  Vec3 worldOrigin() const;
  const Material* shownMaterial() const { return own_ ? own_.get() : sharedMaterial.get(); }

 private:
  std::unique_ptr<Material> own_;
};

}  // namespace engine
