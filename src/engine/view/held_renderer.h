// A piece of card in the hand of a paper figure: the nearest FigureRenderer above it. It turns, moves, flashes and
// fades with that figure. Where it is held is its object's place within the figure's, z ahead and y up; a turn about x
// tips it forward.
#pragma once

#include "engine/view/things.h"

namespace engine {

class HeldRenderer : public Renderer {
  COMPONENT(HeldRenderer, Renderer)

  Ref<Sprite> sprite;
  Vec2 grip{0};   // the spot that is held, in the picture's units from its upper left corner
  int sheet = 1;  // how many sheets of paper before the figure it lies; behind it when negative
  bool edge = true;
  FIELDS(sprite, grip, sheet, edge)

  void show(Diorama& diorama, const CameraView& view) const override;

 private:
  mutable std::shared_ptr<const CardPicture> picture_;
  mutable Ref<Sprite> pictured_;
};

}  // namespace engine
