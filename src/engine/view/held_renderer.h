// Draws an item in the hand of a paper figure: the nearest FigureRenderer among its parents. The item turns, moves,
// flashes and fades with the figure. Its object's position relative to the figure's is that of the hand, z ahead and y
// up; a rotation about x tips the item forward.
#pragma once

#include "engine/view/things.h"

namespace engine {

class HeldRenderer : public Renderer {
  COMPONENT(HeldRenderer, Renderer)

  Ref<Sprite> sprite;
  Vec2 grip{0};   // the spot that is held, in the picture's units from its upper left corner
  int sheet = 1;  // distance in front of the figure, in sheets of paper; negative: behind it
  bool edge = true;
  FIELDS(sprite, grip, sheet, edge)

  void show(Diorama& diorama, const CameraView& view) const override;

 private:
  mutable std::shared_ptr<const CardPicture> picture_;
  mutable Ref<Sprite> pictured_;
};

}  // namespace engine
