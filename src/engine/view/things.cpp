#include "engine/view/things.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/draw/dye.h"
#include "engine/draw/figure_plane.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene_object.h"

namespace engine {

REGISTER(FigureRenderer)
REGISTER(CardRenderer)
REGISTER(PageRenderer)
REGISTER(ShapeRenderer)
REGISTER(RingRenderer)
REGISTER(LineRenderer)

namespace {

constexpr float paperThickness = 0.02f;
// Sine of the angle from the line of sight beyond which a figure changes sides. Smaller turns don't mirror one that
// walks toward the viewer or away.
constexpr float clearTurn = 0.3f;

// Returns the sprite's card picture, cached until the sprite changes.
const CardPicture* pictureOf(const Ref<Sprite>& sprite, bool edge, std::shared_ptr<const CardPicture>& picture,
                             Ref<Sprite>& pictured) {
  if (!sprite) return nullptr;
  if (!picture || pictured != sprite) {
    picture = CardPicture::of(edge ? sprite->cutout() : sprite->bitmap());
    pictured = sprite;
  }
  return picture.get();
}

PackedBitmap dyed(const PackedBitmap& figure, Color dye) { return engine::dyed(figure.unpacked(), dye); }

Vec2 worldSize(const CardPicture& picture, const Sprite& sprite) {
  return Vec2(float(picture.width()), float(picture.height())) / (sprite.scale * pictureUnits);
}

// Returns how far a tilted figure is raised. Figures turn about the middle of their feet, so half of a lying figure
// would be below the ground. Slightly tilted figures aren't raised.
float liftOfLying(float tilt, float width) {
  constexpr float leaning = 30, lying = 60;  // degrees
  constexpr float drawn = 0.85f;             // share of a picture's width; the rest is transparent
  const float share = clamp01((std::abs(tilt) - leaning) / (lying - leaning));
  return share * std::abs(std::sin(tilt * pi / 180)) * drawn * width / 2;
}

// Puts a figure into a pose. `size` is that of the whole figure, also for a piece that moves with it.
void applyPose(Figure& figure, Vec2 size, const FigurePose& pose, bool looksLeft, Vec3 right) {
  const float ahead = looksLeft ? -1.f : 1.f;
  figure.position += right * (ahead * pose.offset.x * size.y);
  figure.lift = pose.offset.y * size.y + liftOfLying(pose.tilt, size.x);
  figure.tilt = ahead * pose.tilt;
  figure.lean = pose.lean;
  figure.fold = pose.fold;
  figure.stretch *= glm::abs(pose.stretch);
  if (pose.stretch.x < 0) figure.flipped = !figure.flipped;
  figure.colors.flash = std::max(figure.colors.flash, clamp01(pose.flash));
  figure.colors.tint.a *= 1 - clamp01(pose.fade);
}

}  // namespace

void FigureRenderer::show(Diorama& diorama, const CameraView& view) const {
  if (!carrierName.empty()) return showGlued(diorama, view);
  if (!sprite) return;
  const Color* const mask = shownMaterial() ? shownMaterial()->colors.find("_MaskColor") : nullptr;
  const Color dye = mask ? *mask : Color{0, 0, 0, 0};
  if (!picture_ || pictured_ != sprite || dyedWith_ != dye) {
    picture_ = CardPicture::of(dye.a > 0 ? dyed(sprite->cutout(), dye) : sprite->cutout());
    pictured_ = sprite;
    dyedWith_ = dye;
  }
  diorama.figures.push_back(standing(*picture_, view));
}

void FigureRenderer::showGlued(Diorama& diorama, const CameraView& view) const {
  const Ref<SceneObject> sibling = object().parent() ? object().parent()->find(carrierName) : nullptr;
  const Ref<FigureRenderer> whole = sibling ? sibling->get<FigureRenderer>() : nullptr;
  if (!sprite || !whole || !whole->sprite) return;
  const Vec2 sheet = whole->sprite->cutoutSize(), own = sprite->cutoutSize();
  const float unit = sibling->scale().y / pictureUnits;
  Figure body = whole->standing(*pictureOf(sprite, true, picture_, pictured_), view);
  body.height = sheet.y * unit;

  // From the feet of the whole to the middle of the piece's lower edge.
  const Vec2 foot{gluedAt.x + (own.x - sheet.x) / 2, sheet.y - gluedAt.y - own.y};
  Figure figure = standingOn(body, Vec2(body.flipped ? -foot.x : foot.x, foot.y) * unit, view);
  figure.height = own.y * unit;
  if (foot.y + own.y <= sheet.y / 2) figure.fold = 0;  // below the waist
  figure.position -= view.rotation * axis::forward * paperThickness;
  const float unfaded = figure.colors.tint.a, flash = figure.colors.flash;
  figure.colors = coloring();
  figure.colors.tint.a = std::min(figure.colors.tint.a, unfaded);
  figure.colors.flash = std::max(figure.colors.flash, flash);
  diorama.figures.push_back(figure);
}

Figure FigureRenderer::standing(const CardPicture& picture, const CameraView& view) const {
  const Vec3 scale = object().scale();
  const float sideways = dot(object().forward(), view.rotation * axis::right);
  if (side_ == 0 || std::abs(sideways) > clearTurn) side_ = sideways < -0.01f ? -1 : 1;
  const bool looksLeft = side_ < 0;
  Figure figure;
  figure.picture = &picture;
  figure.position = object().position() + aside;
  figure.height = worldSize(picture, *sprite).y * scale.y;
  figure.stretch.x = scale.y != 0 ? scale.x / scale.y : 1;
  figure.flipped = looksLeft;
  figure.colors = coloring();
  figure.shadow = shadow;
  figure.shadowSize = shadowSize;
  if (const Ref<ClipPlayer> player = object().getInParents<ClipPlayer>())
    applyPose(figure, sprite->cutoutSize() * Vec2(scale.x, scale.y) / pictureUnits, player->pose(), looksLeft,
              view.rotation * axis::right);
  figure.lean += lean;
  if (shadowOnFloor) {
    const float floor = worldOrigin().y;
    figure.lift += std::exchange(figure.position.y, floor) - floor;
  }
  return figure;
}

void CardRenderer::show(Diorama& diorama, const CameraView& view) const {
  const CardPicture* const picture = pictureOf(sprite, edge, picture_, pictured_);
  if (!picture) return;
  const Vec3 scale = object().scale();
  const Vec2 shown = size == Vec2(0) ? worldSize(*picture, *sprite) : size;
  const Quat rotation = facesViewer ? view.rotation * object().localRotation() : object().rotation();
  Card card{picture, object().position(), rotation, {shown.x * scale.x, shown.y * scale.y}, fold, coloring()};
  if (shownMaterial()) card.window = shownMaterial()->window();
  diorama.cards.push_back(card);
}

void PageRenderer::show(Diorama& diorama, const CameraView&) const {
  Page page;
  page.center = object().position();
  page.size = size;
  page.yaw = object().euler().y;
  page.color = coloring().tint;
  page.line = line;
  page.lineSpacing = lineSpacing;
  diorama.pages.push_back(page);
}

void ShapeRenderer::show(Diorama& diorama, const CameraView&) const {
  static constexpr const Mesh& (*solids[])() = {Mesh::box, Mesh::sphere, Mesh::cylinder, Mesh::cone};
  Shape shape;
  shape.mesh = &solids[int(solid)]();
  shape.position = object().position();
  shape.rotation = object().rotation();
  shape.scale = size * object().scale();
  shape.color = coloring().tint;
  shape.edgeWidth = edge;
  diorama.shapes.push_back(shape);
}

void RingRenderer::show(Diorama& diorama, const CameraView&) const {
  diorama.rings.push_back(
      {object().position(), radius * object().scale().x, width, coloring().tint, object().euler().y, angle});
}

void LineRenderer::show(Diorama& diorama, const CameraView&) const {
  const Color tint = coloring().tint;
  ribbon_.clear();
  for (const Vec3& point : points) ribbon_.push_back({object().toWorld(point), width, tint});
  if (ribbon_.size() > 1) diorama.ribbons.push_back({ribbon_, onGround});
}

}  // namespace engine
