// Where an interface element stands and how large it is, within its parent's rectangle. An element whose template gives
// it neither an anchor nor a position is arranged by its parent. Sizes and places are right whenever they are asked
// for: a change only marks what it touches, and an interface that doesn't change costs nothing.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/ui/place.h"

namespace engine {

class Element;
class Layout;

class Rectangle : public Component {
  COMPONENT(Rectangle, Component)

  // In units of its own, whatever its scale.
  Vec2 size() const;
  float width() const { return size().x; }
  float height() const { return size().y; }
  // Round the pivot, where the object's own axes begin; and the part of it within the padding.
  Rect area() const;
  Rect inner() const { return inset(area(), padding(size())); }
  // In the world: bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> corners() const;

  // These fix a size; otherwise an element is as large as its content wants, or as its anchor stretches it.
  void setSize(Vec2 size);
  void setWidth(float width) { fix(0, width); }
  void setHeight(float height) { fix(1, height); }
  void followContent(bool width, bool height);

  // How far the pivot is from its place in the anchor, y up.
  Vec2 anchoredPosition() const;
  void setAnchoredPosition(Vec2 position);
  // How far it shows from where it belongs, as while a motion brings it there. No layout takes notice.
  Vec2 shift() const { return shift_; }
  void setShift(Vec2 by);

  // None: the parent arranges it.
  std::optional<Anchor> anchor() const;
  void setAnchor(std::optional<Anchor> anchor);
  // What the element turns and grows around, as shares from its lower left. Follows the anchor unless it is set.
  Vec2 pivot() const;
  void setPivot(Vec2 pivot);
  // The part of the spare room that it takes in a row or column; 0: none.
  void setGrow(float share);

  FIELDS((anchor_, "anchor"), (pivot_, "pivot"), (at_, "at"), (width_, "width"), (height_, "height"),
         (margin_, "margin"), (grow_, "grow"))

  // For the parts of the element: what one of them wants may have changed.
  void contentChanged();
  // The same for its size and place within the parent.
  void placeChanged();
  // Backgrounds first.
  const std::vector<Ref<Element>>& elements() const { return elements_; }
  Sides padding(Vec2 size) const;
  Rectangle* above() const;  // the element that holds this one, or none

  // For layouts.
  float wantedWidth() const;
  float wantedHeight(float width) const;
  float leastWidth() const;
  bool isFixed(int axis) const { return axis == 0 ? width_.has_value() : height_.has_value(); }
  float grow() const;
  // With its lower left corner so far from the parent's.
  void put(Vec2 corner, Vec2 size) const;

  // What the object tells of changes. `moveTo` gives the place that the object takes.
  void settle() const;
  Vec3 moveTo(Vec3 position);
  void childAdded(SceneObject& child);
  void childRemoved(const SceneObject& child);
  void childrenChanged();
  void shownChanged();

  ~Rectangle() override;

 private:
  friend class Element;

  void onAdded() override;
  void joinAbove();
  static void joinBelow(SceneObject& child);
  const Layout& layout() const;
  std::vector<Rectangle*> arrangedChildren() const;
  bool isHeld() const;  // the parent's layout decides its place, whatever others write
  bool isArranged() const;
  bool standsAlone(const SceneObject& child) const;
  Rect anchorRoom() const;
  Vec2 reference() const;

  void siblingsChanged();
  void fix(int axis, float length);
  void rearrange() const;
  void tellChildren() const;

  void arrange() const;
  void putAnchored() const;
  void stand(Vec2 position, Vec2 size) const;
  void resize(Vec2 size) const;
  float widthOf(float (Element::*part)() const, float (Layout::*all)(const std::vector<Rectangle*>&) const) const;
  float naturalWidth() const;
  float naturalHeight(float width) const;

  std::optional<Anchor> anchor_, pivot_;
  std::optional<Vec2> at_;
  std::optional<float> width_, height_;
  Sides margin_;  // kept free within the parent
  float grow_ = 0;
  Vec2 shift_{0};

  std::vector<Ref<Element>> elements_;  // backgrounds first

  // What was worked out, and for which state of the whole interface.
  mutable Vec2 size_{0};
  mutable std::uint32_t settledAt_ = 0;
  mutable bool arranged_ = false;  // the children stand where they belong
  mutable bool measured_ = false;  // somebody counts on what it wants
  mutable std::optional<float> naturalWidth_;
  mutable std::optional<Vec2> naturalHeight_;  // for a width
};

}  // namespace engine
