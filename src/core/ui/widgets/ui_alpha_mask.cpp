#include "core/ui/widgets/ui_alpha_mask.h"

#include "engine/draw/painter.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

using namespace engine;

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
