// Position and size of an interface element within its parent's rectangle. An element whose template sets neither an
// anchor nor a position is arranged by its parent. Most sizes and positions are only computed when they are read after
// a change, so an interface that doesn't change costs no time.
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

  // The size in the element's own units, before scaling.
  Vec2 size() const;
  float width() const { return size().x; }
  float height() const { return size().y; }
  // The rectangle relative to the pivot, which is the origin of the object's coordinates; and its part within the
  // padding.
  Rect area() const;
  Rect inner() const { return inset(area(), padding(size())); }
  // World coordinates of the corners: bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> corners() const;

  // These set a fixed size. `followContent` removes it: then the size depends on the content, or on the anchor if that
  // stretches.
  void setSize(Vec2 size);
  void setWidth(float width) { fix(0, width); }
  void setHeight(float height) { fix(1, height); }
  void followContent(bool width, bool height);

  // Offset of the pivot from the anchor; y points up.
  Vec2 anchoredPosition() const;
  void setAnchoredPosition(Vec2 position);
  // Temporary offset from the proper position, for animations. Layouts ignore it.
  Vec2 shift() const { return shift_; }
  void setShift(Vec2 by);

  // The element's own anchor, or else the one that the parent's layout sets for its children; nullopt if there is none.
  std::optional<Anchor> anchor() const;
  void setAnchor(std::optional<Anchor> anchor);
  // The centre of rotation and scaling, as shares from the lower left. By default it follows the anchor.
  Vec2 pivot() const;
  void setPivot(Vec2 pivot);

  FIELDS((anchor_, "anchor"), (pivot_, "pivot"), (at_, "at"), (width_, "width"), (height_, "height"),
         (margin_, "margin"), (grow_, "grow"))

  // Called by the element's components when their preferred size may have changed.
  void contentChanged();
  // Called when the element's own size or position settings have changed.
  void placeChanged();
  // The interface components of the object, backgrounds first.
  const std::vector<Ref<Element>>& elements() const { return elements_; }
  Sides padding(Vec2 size) const;
  Rectangle* above() const;  // the parent element, or nullptr

  // ---- Used by layouts
  float wantedWidth() const;
  float wantedHeight(float width) const;
  float leastWidth() const;
  bool isFixed(int axis) const { return axis == 0 ? width_.has_value() : height_.has_value(); }
  float grow() const;
  // Places the element; `corner` is its lower left corner relative to the parent's.
  void put(Vec2 corner, Vec2 size) const;

  // Called by SceneObject. `settle` brings position and size up to date; `moveTo` returns the position that the object
  // takes.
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
  bool isHeld() const;  // whether the parent's layout decides the position, even if code sets another one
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
  Sides margin_;  // space to the edges of the parent; only used with `anchor_`
  // In a row or column, elements take spare space in proportion to this number. 0: that of the element's components,
  // such as 1 for lists.
  float grow_ = 0;
  Vec2 shift_{0};

  std::vector<Ref<Element>> elements_;  // backgrounds first

  // Computed layout. It is valid while `settledAt_` equals the number of changes to the interface.
  mutable Vec2 size_{0};
  mutable std::uint32_t settledAt_ = 0;
  mutable bool arranged_ = false;  // the children are up to date
  mutable bool measured_ = false;  // the preferred size was read since it last changed
  mutable std::optional<float> naturalWidth_;
  mutable std::optional<Vec2> naturalHeight_;  // y: the height for the width x
};

}  // namespace engine
