#include "engine/view/camera.h"

#include <algorithm>

#include "engine/draw/diorama_painter.h"
#include "engine/scene/active_list.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/view/renderer.h"

namespace engine {

REGISTER(Camera)
REGISTER(Surroundings)
REGISTER(ScreenEffect)

namespace {

std::vector<Camera*> cameras;
std::vector<Surroundings*> surroundings;
ActiveList<ScreenEffect> effects;
Vec2 pixels{1280, 720};

// Reused in every frame, to avoid allocations.
Diorama diorama;
DioramaPainter painter;
ScreenFilters filters;

void fill(const Camera& camera, const CameraView& view, Camera::Part part) {
  diorama.clear();
  diorama.background = {camera.background, camera.sky, camera.horizon};
  if (part == Camera::Part::Background) return;
  if (part == Camera::Part::Things) diorama.background.kind = Background::Kind::none;
  diorama.light = {};
  diorama.fog = {};
  if (!surroundings.empty()) {
    const Surroundings& here = *surroundings.back();
    diorama.light = {here.sunDirection, here.sun, here.ambient};
    diorama.fog = {here.fog, here.fogStart, here.fogEnd};
  }
  Renderer::showAll(diorama, view, camera.mask);
}

}  // namespace

void Camera::setLayerVisible(int layer, bool on) {
  if (!isIn(everyLayer, layer)) return;
  const LayerMask bit = LayerMask(1) << layer;
  mask = on ? mask | bit : mask & ~bit;
}

CameraView Camera::view() const {
  return {object().position(),       object().rotation(), fieldOfView, orthographicSize, nearPlane, farPlane,
          {0, 0, pixels.x, pixels.y}};
}

Ref<Camera> Camera::main() {
  const std::vector<Ref<Camera>> all = inOrder();
  for (const Ref<Camera>& camera : all)
    if (camera->object().tag == "MainCamera") return camera;
  return all.empty() ? nullptr : all.front();
}

void Camera::setPictureSize(Vec2 size) { pixels = size; }
Vec2 Camera::pictureSize() { return pixels; }

void Camera::onEnabled() { cameras.push_back(this); }
void Camera::onDisabled() { std::erase(cameras, this); }

void Surroundings::onEnabled() { surroundings.push_back(this); }
void Surroundings::onDisabled() { std::erase(surroundings, this); }

void ScreenEffect::onEnabled() { effects.join(*this); }
void ScreenEffect::onDisabled() { effects.leave(*this); }

void ScreenEffect::applyAll(Bitmap& picture) {
  effects.walk([&picture](const ScreenEffect& effect) {
    filters.apply({effect.kind, effect.strength, effect.color, gameClock().gameTime}, picture);
  });
}

std::vector<Ref<Camera>> Camera::inOrder() {
  std::vector<Ref<Camera>> ordered(cameras.begin(), cameras.end());
  std::stable_sort(ordered.begin(), ordered.end(),
                   [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->depth < b->depth; });
  return ordered;
}

void Camera::paint(Bitmap& picture, Part part) const {
  const CameraView seen = view();
  fill(*this, seen, part);
  if (part == Part::Background && background == Background::Kind::none) return;
  if (part == Part::Things && diorama.empty()) return;
  painter.paint(diorama, seen, picture);
}

}  // namespace engine
