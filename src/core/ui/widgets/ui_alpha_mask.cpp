#include <memory>

#include "engine/draw/painter.h"
#include "engine/ui/canvas.h"
#include "engine/ui/element.h"
#include "engine/ui/image.h"
#include "engine/view/material.h"

using namespace engine;

// Limits the object's image to a rectangle of the screen, which it also passes to the image's material.
class UIAlphaMask : public Element {
  COMPONENT(UIAlphaMask, Element)

  static constexpr float CANVAS_WIDTH = 1280, CANVAS_HEIGHT = 720;
  // The rectangle, relative to the upper left corner of a screen of CANVAS_WIDTH x CANVAS_HEIGHT.
  float left = 0, top = 0, rect_width = 100, rect_height = 100;
  FIELDS(left, top, rect_width, rect_height)

  void onStarted() override;
  void prepare(Painter& painter) const override;

 private:
  std::unique_ptr<Material> material;  // a copy, as other images may share the original
};

REGISTER(UIAlphaMask)

void UIAlphaMask::onStarted() {
  const Ref<Image> image = object().get<Image>();
  material = image->material() ? image->material()->copied() : std::make_unique<Material>();
  material->floats["left"] = left / CANVAS_WIDTH;
  material->floats["top"] = top / CANVAS_HEIGHT;
  material->floats["right"] = (left + rect_width) / CANVAS_WIDTH;
  material->floats["bottom"] = (top + rect_height) / CANVAS_HEIGHT;
  image->setMaterial(material.get());
}

void UIAlphaMask::prepare(Painter& painter) const {
  if (!material) return;
  auto& edge = material->floats;
  const Vec2 corner = Vec2(edge["left"] - 0.5f, 0.5f - edge["bottom"]) * canvasSize();
  const Vec2 size = Vec2(edge["right"] - edge["left"], edge["bottom"] - edge["top"]) * canvasSize();
  painter.clip({corner.x, corner.y, size.x, size.y});
}
