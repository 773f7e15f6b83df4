// The base of everything that shows in the world.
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

  // Its own, a copy of the shared one from the first use on.
  Material& material();
  void setMaterial(const Ref<Material>& shared);

  // Adds itself to what a camera sees; `showAll` asks all that are active and on one of the layers.
  virtual void show(Diorama&, const CameraView&) const {}
  static void showAll(Diorama& diorama, const CameraView& view, LayerMask layers);

  void onEnabled() override;
  void onDisabled() override;

 protected:
  Coloring coloring() const;
  // From where what it leaves behind is counted: a showcase takes its little world along when it moves.
  Vec3 worldOrigin() const;
  const Material* shownMaterial() const { return own_ ? own_.get() : sharedMaterial.get(); }

 private:
  std::unique_ptr<Material> own_;
};

}  // namespace engine
