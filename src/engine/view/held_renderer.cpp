#include "engine/view/held_renderer.h"

#include <cmath>

#include "engine/draw/figure_plane.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(HeldRenderer)

namespace {

constexpr float sheetThickness = 0.03f;

// Position, scale and rotation relative to the holder. The holder's own scale is left out, because it may be 0 for a
// moment.
struct Within {
  Vec3 position{0}, scale{1};
  Quat rotation = noRotation;
};

Within placeWithin(const SceneObject& holder, const SceneObject& held) {
  Within place;
  for (const SceneObject* part = &held; part != &holder; part = part->parent().get()) {
    place.position = part->localPosition() + part->localRotation() * (part->localScale() * place.position);
    place.rotation = part->localRotation() * place.rotation;
    place.scale *= part->localScale();
  }
  return place;
}

}  // namespace

void HeldRenderer::show(Diorama& diorama, const CameraView& view) const {
  const Ref<FigureRenderer> holder = object().getInParents<FigureRenderer>();
  if (!sprite || !holder || !holder->sprite || !holder->activeAndEnabled()) return;
  if (!picture_ || pictured_ != sprite) {
    picture_ = CardPicture::of(edge ? sprite->cutout() : sprite->bitmap());
    pictured_ = sprite;
  }
  Figure whole = holder->standing(*picture_, view);
  const Within place = placeWithin(holder->object(), object());
  const Vec2 wholeSize = holder->sprite->cutoutSize(), ownSize = edge ? sprite->cutoutSize() : sprite->size();
  const float ahead = whole.flipped ? -1.f : 1.f;
  const Vec3 up = place.rotation * axis::up;
  const float tip = std::atan2(up.z, up.y);

  // In the units of the holder's picture: from the grip to the middle of the lower edge, which figures stand on.
  const Vec2 toFoot = Vec2(sprite->size().x / 2 - grip.x, grip.y - (sprite->size().y + ownSize.y) / 2) *
                      Vec2(place.scale.z, place.scale.y);
  const Vec2 hand =
      Vec2(place.position.z, place.position.y) * pictureUnits + Vec2(0, (wholeSize.y - holder->sprite->size().y) / 2);
  const Vec2 foot =
      hand + toFoot.x * Vec2(std::cos(tip), -std::sin(tip)) + toFoot.y * Vec2(std::sin(tip), std::cos(tip));

  const float unit = holder->object().scale().y / pictureUnits;
  whole.height = unit * wholeSize.y;
  Figure piece = standingOn(whole, Vec2(ahead * foot.x, foot.y) * unit, view);
  piece.position -= view.rotation * axis::forward * (sheetThickness * float(sheet));
  piece.height = unit * ownSize.y * place.scale.y;
  piece.stretch.x *= place.scale.y != 0 ? place.scale.z / place.scale.y : 1;
  piece.flipped = ahead < 0;
  piece.tilt += ahead * glm::degrees(tip);
  piece.colors.tint.a *= color.a;
  diorama.figures.push_back(piece);
}

}  // namespace engine
