#include "engine/ui/rectangle.h"

#include <algorithm>

#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"

namespace engine {

REGISTER(Rectangle)

namespace {

// Number of changes so far that may move or resize elements. A rectangle whose `settledAt_` equals it is up to date.
std::uint32_t changes = 1;

const Anchor upperLeft{{0, 1}, {0, 1}};
constexpr float unlimited = 1e9f;

}  // namespace

void RectanglePointer::throwNone() { detail::throwNone(typeid(Rectangle)); }

void Rectangle::onAdded() {
  object().rectangle_ = this;
  joinAbove();
  for (const auto& child : object().children_) joinBelow(*child);
  if (const Vec2 position(object().localPosition_); position != Vec2(0)) at_ = position;
  siblingsChanged();
}

Rectangle::~Rectangle() { object().rectangle_ = nullptr; }

// Gives rectangles to the objects between this element and the nearest one above, so that they take part in the layout.
// `joinBelow` does the same for the objects below.
void Rectangle::joinAbove() {
  SceneObject* const parent = object().parent_;
  const SceneObject* holder = parent;
  while (holder && !holder->rectangle_) holder = holder->parent_;
  if (holder && holder != parent) parent->add<Rectangle>();
}

void Rectangle::joinBelow(SceneObject& child) {
  const auto isElement = [](const SceneObject& o) { return o.rectangle_ != nullptr; };
  if (!child.rectangle_ && child.visit(SceneObject::Search::All, isElement)) child.add<Rectangle>();
}

void Rectangle::childAdded(SceneObject& child) {
  joinBelow(child);
  ++changes;  // its position may have been computed under another parent
  if (!standsAlone(child))
    childrenChanged();
  else if (arranged_)
    child.rectangle_->putAnchored();
  ++changes;  // its size may be different from that under the old parent
}

void Rectangle::childRemoved(const SceneObject& child) {
  if (!standsAlone(child)) childrenChanged();
}

// Whether the child has its own anchor, so that siblings needn't be arranged again when it changes. That matters for
// layers with many floating numbers.
bool Rectangle::standsAlone(const SceneObject& child) const {
  return child.rectangle_ && child.rectangle_->anchor_ && !layout().anchorForChildren();
}

const Layout& Rectangle::layout() const {
  static const DefaultLayout otherwise;
  const Layout* const own = object().get<Layout>().get();
  return own ? *own : otherwise;
}

// Returns the padding: that of the layout if it sets one, else that of the box, which is reduced for small elements.
Sides Rectangle::padding(Vec2 extent) const {
  constexpr float most = 0.375f;  // of the element's size
  Sides found;
  for (const Ref<Element>& element : elements_) {
    const Sides* const sides = element ? element->padding() : nullptr;
    if (!sides) continue;
    const Vec2 share = element->box() ? glm::min(extent * most / glm::max(sides->both(), Vec2(1)), Vec2(1)) : Vec2(1);
    found = {sides->top * share.y, sides->right * share.x, sides->bottom * share.y, sides->left * share.x};
  }
  return found;
}

float Rectangle::grow() const {
  float share = grow_;
  for (const Ref<Element>& element : elements_)
    if (element && grow_ == 0) share = std::max(share, element->grow());
  return share;
}

std::vector<Rectangle*> Rectangle::arrangedChildren() const {
  std::vector<Rectangle*> children;
  for (const auto& child : object().children_)
    if (child->rectangle_ && child->active() && child->rectangle_->isArranged()) children.push_back(child->rectangle_);
  return children;
}

Rectangle* Rectangle::above() const { return object().parent_ ? object().parent_->rectangle_ : nullptr; }

Vec2 Rectangle::size() const {
  settle();
  return size_;
}

Rect Rectangle::area() const {
  const Vec2 extent = size(), corner = -pivot() * extent;
  return {corner.x, corner.y, extent.x, extent.y};
}

std::array<Vec3, 4> Rectangle::corners() const {
  const Rect a = area();
  const SceneObject& o = object();
  return {o.toWorld({a.x, a.y, 0}), o.toWorld({a.x, a.top(), 0}), o.toWorld({a.right(), a.top(), 0}),
          o.toWorld({a.right(), a.y, 0})};
}

void Rectangle::setSize(Vec2 extent) {
  fix(0, extent.x);
  fix(1, extent.y);
}

void Rectangle::fix(int axis, float length) {
  std::optional<float>& fixed = axis == 0 ? width_ : height_;
  if (fixed == length) return;
  fixed = length;
  placeChanged();
}

void Rectangle::followContent(bool width, bool height) {
  if ((!width || !width_) && (!height || !height_)) return;
  if (width) width_.reset();
  if (height) height_.reset();
  placeChanged();
}

void Rectangle::setAnchor(std::optional<Anchor> anchor) {
  if (anchor_ == anchor) return;
  anchor_ = anchor;
  siblingsChanged();
}

void Rectangle::setPivot(Vec2 pivot) {
  if (pivot_ && pivot_->low == pivot) return;
  pivot_ = Anchor{pivot, pivot};
  placeChanged();
}

std::optional<Anchor> Rectangle::anchor() const {
  return anchor_ || !above() ? anchor_ : above()->layout().anchorForChildren();
}

Vec2 Rectangle::pivot() const { return pivot_ ? pivot_->low : anchor().value_or(Anchor()).middle(); }

bool Rectangle::isHeld() const { return above() && above()->layout().fixesPositions(); }
bool Rectangle::isArranged() const { return above() && !anchor() && (!at_ || isHeld()); }

// The area of the parent to which the anchor refers: without the margin, or, for the anchor of a layout, without the
// padding.
Rect Rectangle::anchorRoom() const {
  const Rectangle& parent = *above();
  return inset({0, 0, parent.size_.x, parent.size_.y}, anchor_ ? margin_ : parent.padding(parent.size_));
}

// The pivot's position if the anchored position is zero, relative to the parent's pivot.
Vec2 Rectangle::reference() const {
  const Rectangle* const parent = above();
  if (!parent) return Vec2(0);
  const std::optional<Anchor> own = anchor();
  const Anchor held = own ? *own : isHeld() ? upperLeft : Anchor();
  const Rect room = anchorRoom();
  const Vec2 share = held.low + (held.high - held.low) * (pivot_ ? pivot_->low : own.value_or(Anchor()).middle());
  return Vec2(room.x, room.y) + share * Vec2(room.width, room.height) - parent->pivot() * parent->size_;
}

Vec2 Rectangle::anchoredPosition() const {
  settle();
  return isArranged() ? Vec2(object().localPosition_) - shift_ - reference() : at_.value_or(Vec2(0));
}

void Rectangle::setAnchoredPosition(Vec2 position) {
  settle();
  object().setLocalPosition(Vec3(reference() + position + shift_, object().localPosition_.z));
  if (at_) at_ = position;  // the exact value, without rounding errors
}

void Rectangle::setShift(Vec2 by) {
  if (shift_ == by) return;
  object().localPosition_ += Vec3(by - shift_, 0);
  shift_ = by;
  object().moved();
}

// Returns the position that the object takes when code sets `position`. Code often resets new children to zero, which
// must not remove them from their column. Any other position does, unless the layout fixes positions (`isHeld`): then
// the new position lasts until the next arrangement.
Vec3 Rectangle::moveTo(Vec3 position) {
  settle();
  if (anchor_) {
    at_ = Vec2(position) - shift_ - reference();
    return position;
  }
  const bool arranged = isArranged();
  const bool untouched = Vec2(position) == Vec2(0) && !at_ && !anchor();
  if (untouched) return arranged ? Vec3(Vec2(object().localPosition_), position.z) : position;
  if (arranged && isHeld()) return position;
  at_ = Vec2(position) - shift_ - reference();
  if (arranged) above()->childrenChanged();
  return position;
}

void Rectangle::contentChanged() {
  for (Rectangle* r = this; r && r->measured_; r = r->above()) {
    r->measured_ = false;
    r->naturalWidth_.reset();
    r->naturalHeight_.reset();
    const Rectangle* const parent = r->above();
    if (parent)
      parent->rearrange();
    else
      ++changes;
    if (parent && parent->standsAlone(r->object())) return;
  }
}

void Rectangle::childrenChanged() {
  contentChanged();
  rearrange();
}

void Rectangle::siblingsChanged() {
  if (Rectangle* const parent = above()) parent->childrenChanged();
}

void Rectangle::shownChanged() {
  if (isArranged()) above()->childrenChanged();
}

// Updates an element with an anchor or a position at once, so that moving many of them is cheap.
void Rectangle::placeChanged() {
  if (isArranged()) return above()->childrenChanged();
  // The size of a scroll view depends on that of its content.
  if (above() && above()->layout().anchorForChildren()) above()->contentChanged();
  settle();
  const Vec2 before = size_;
  if (above()) putAnchored();
  if (!above() || size_ != before) ++changes;
}

void Rectangle::rearrange() const {
  if (!arranged_) return;
  arranged_ = false;
  ++changes;
  tellChildren();
}

// Marks the world transforms of all objects below as outdated, also of those that aren't interface elements.
void Rectangle::tellChildren() const {
  for (const auto& child : object().children_) child->moved();
}

void Rectangle::settle() const {
  if (settledAt_ == changes) return;
  settledAt_ = changes;
  if (const Rectangle* const parent = above()) return parent->arrange();
  const Ref<Canvas> canvas = object().get<Canvas>();
  const float width = canvas ? canvasSize().x : wantedWidth();
  resize({width, canvas ? canvasSize().y : wantedHeight(width)});
}

void Rectangle::arrange() const {
  settle();
  if (arranged_) return;
  arranged_ = true;
  for (const auto& child : object().children_)
    if (child->rectangle_ && (!child->rectangle_->isArranged() || !child->active())) child->rectangle_->putAnchored();
  const Rect room = inset({0, 0, size_.x, size_.y}, padding(size_));
  const std::vector<Rectangle*> children = arrangedChildren();
  if (!children.empty()) layout().arrange(children, room);
}

void Rectangle::putAnchored() const {
  const Rect room = anchorRoom();
  Vec2 size = above()->layout().sizeFor(*this, {room.width, room.height});
  if (const std::optional<Anchor> held = anchor()) {
    const Vec2 stretched = Vec2(room.width, room.height) * (held->high - held->low);
    // Contents that scroll sideways may be wider than the view.
    const float most = width_ || !anchor_ ? unlimited : room.width;
    size.x = held->stretches(0) && !width_ ? stretched.x : std::min(wantedWidth(), most);
    size.y = held->stretches(1) && !height_ ? stretched.y : wantedHeight(size.x);
  }
  stand(reference() + at_.value_or(Vec2(0)), size);
}

void Rectangle::put(Vec2 corner, Vec2 extent) const {
  stand(corner + pivot() * extent - above()->pivot() * above()->size_, extent);
}

void Rectangle::stand(Vec2 position, Vec2 extent) const {
  SceneObject& o = object();
  position += shift_;
  if (Vec2(o.localPosition_) != position) {
    o.localPosition_ = Vec3(position, o.localPosition_.z);
    o.moved();
  }
  resize(extent);
}

void Rectangle::resize(Vec2 extent) const {
  if (size_ == extent) return;
  size_ = extent;
  if (std::exchange(arranged_, false)) tellChildren();
}

float Rectangle::wantedWidth() const { return width_ ? *width_ : naturalWidth(); }
float Rectangle::wantedHeight(float width) const { return height_ ? *height_ : naturalHeight(width); }

float Rectangle::naturalWidth() const {
  measured_ = true;
  if (!naturalWidth_) naturalWidth_ = widthOf(&Element::wantedWidth, &Layout::widthFor);
  return *naturalWidth_;
}

float Rectangle::leastWidth() const { return width_ ? *width_ : widthOf(&Element::leastWidth, &Layout::leastWidthFor); }

float Rectangle::widthOf(float (Element::*part)() const, float (Layout::*all)(const Children&) const) const {
  float content = 0, least = 0;
  for (const Ref<Element>& element : elements_) {
    if (!element) continue;
    content = std::max(content, ((*element).*part)());
    if (const BoxLook* const box = element->box()) least = std::max(least, box->width);
  }
  const std::vector<Rectangle*> children = arrangedChildren();
  if (!children.empty()) content = std::max(content, (layout().*all)(children));
  return std::max(content + padding(Vec2(unlimited)).both().x, least);
}

float Rectangle::naturalHeight(float width) const {
  measured_ = true;
  if (naturalHeight_ && naturalHeight_->x == width) return naturalHeight_->y;
  const float room = std::max(0.f, width - padding({width, unlimited}).both().x);
  float content = 0, least = 0;
  for (const Ref<Element>& element : elements_) {
    if (!element) continue;
    content = std::max(content, element->wantedHeight(room));
    if (const BoxLook* const box = element->box()) least = std::max(least, box->height);
  }
  const std::vector<Rectangle*> children = arrangedChildren();
  if (!children.empty()) content = std::max(content, layout().heightFor(children, room));
  naturalHeight_ = {width, std::max(content + padding(Vec2(unlimited)).both().y, least)};
  return naturalHeight_->y;
}

}  // namespace engine
