// What stands in the world: figures, cards, printed pages, plain solids, rings and lines.
#pragma once

#include <memory>

#include "engine/view/renderer.h"

namespace engine {

// Units of a picture that make one unit of the world.
inline constexpr float pictureUnits = 100;

// A paper figure that stands at its object's position and always faces the viewer. It looks to the left or right,
// depending on its object's rotation, and is posed by the clips that play on its object or a parent. Its material's
// "_MaskColor" dyes its clothes.
class FigureRenderer : public Renderer {
  COMPONENT(FigureRenderer, Renderer)

  Ref<Sprite> sprite;
  float shadow = 1, shadowSize = 1;
  bool shadowOnFloor = false;  // keeps the shadow at height 0 when the figure rises
  Vec3 aside{0};               // offset from its object's position, also for its shadow and all that it holds
  float lean = 0;              // degrees away from the viewer, in addition to its pose; 90 lies flat
  // If set, this is a piece glued on the figure of the sibling with that name, with which it moves. `gluedAt` is the
  // left and top edge of the piece in that figure's picture.
  std::string carrierName;
  Vec2 gluedAt{0};
  FIELDS(sprite, shadow, carrierName, gluedAt)

  void show(Diorama& diorama, const CameraView& view) const override;

 private:
  friend class HeldRenderer;
  Figure standing(const CardPicture& picture, const CameraView& view) const;
  void showGlued(Diorama& diorama, const CameraView& view) const;

  mutable std::shared_ptr<const CardPicture> picture_;
  mutable Ref<Sprite> pictured_;
  mutable Color dyedWith_{0, 0, 0, 0};
  mutable int side_ = 0;  // -1: looks to the left, 1: to the right, 0: not shown yet
};

// A picture that only turns to the viewer if `facesViewer` is set: scenery, signs, or prints on the page. Of the
// renderers in this file, only this one uses its material's tiling.
class CardRenderer : public Renderer {
  COMPONENT(CardRenderer, Renderer)

  Ref<Sprite> sprite;
  Vec2 size{0};    // 0 takes the picture's
  float fold = 0;  // degrees by which both halves are folded back from the vertical middle line
  bool facesViewer = false;
  bool edge = true;  // the cream edge of cut paper
  FIELDS(sprite, size, fold, facesViewer, edge)

  void show(Diorama& diorama, const CameraView& view) const override;

 private:
  mutable std::shared_ptr<const CardPicture> picture_;
  mutable Ref<Sprite> pictured_;
};

// A level sheet of printed paper: the ground.
class PageRenderer : public Renderer {
  COMPONENT(PageRenderer, Renderer)

  Vec2 size{0};  // 0 reaches to the horizon
  Color line = paper::line;
  float lineSpacing = 3;  // 0 leaves it blank
  FIELDS(size, line, lineSpacing)
  PageRenderer() { color = paper::page; }

  void show(Diorama& diorama, const CameraView& view) const override;
};

class ShapeRenderer : public Renderer {
  COMPONENT(ShapeRenderer, Renderer)

  enum class Solid { box, sphere, cylinder, cone };
  Solid solid = Solid::box;
  Vec3 size{1};
  float edge = 0.04f;  // width of the cream outline; creases are half as wide
  FIELDS(solid, size, edge)

  void show(Diorama& diorama, const CameraView& view) const override;
};

// A ring on the ground round its object, or a part of one: marks and ranges.
class RingRenderer : public Renderer {
  COMPONENT(RingRenderer, Renderer)

  float radius = 0.8f, width = 0.08f;
  float angle = 360;
  FIELDS(radius, width, angle)
  RingRenderer() { color = Color::rgb(0xE8833A); }

  void show(Diorama& diorama, const CameraView& view) const override;
};

class LineRenderer : public Renderer {
  COMPONENT(LineRenderer, Renderer)

  std::vector<Vec3> points;
  float width = 0.1f;
  bool onGround = false;
  FIELDS(points, width, onGround)

  void show(Diorama& diorama, const CameraView& view) const override;

 private:
  mutable std::vector<RibbonPoint> ribbon_;
};

}  // namespace engine
