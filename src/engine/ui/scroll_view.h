// Shows a part of its first child, which is larger. The player scrolls by dragging, flicking or the mouse wheel, or by
// a scroll bar that is another child.
#pragma once

#include "engine/base/event.h"
#include "engine/ui/layout.h"

namespace engine {

struct PointerEvent;
class ScrollBar;

class ScrollView : public Layout {
  COMPONENT(ScrollView, Layout)

  // Raised when the content has moved, with the new position.
  Event<Vec2> moved;
  // Raised when the player tries to scroll beyond the lower end, or the right end of a view that only scrolls sideways:
  // at most once for each drag and each turn of the wheel.
  Event<> pulledPastEnd;

  // The position in both directions from 0 (left, bottom) to 1 (right, top).
  Vec2 position() const;
  float horizontal() const { return position().x; }
  float vertical() const { return position().y; }
  void setHorizontal(float share);
  void setVertical(float share);
  // Sets the directions in which it scrolls.
  void allow(bool horizontal, bool vertical);
  bool allows(int axis) const { return axis == 0 ? horizontal_ : vertical_; }

  virtual Ref<Rectangle> content() const;

  float wantedWidth() const override;
  float wantedHeight(float width) const override;
  float grow() const override { return 1; }
  bool clips() const override { return true; }
  bool isHit(Vec2) const override { return activeAndEnabled(); }
  void drawOver(Painter& painter) const override;

  std::optional<Anchor> anchorForChildren() const override;

  void onCreated() override;
  void onDisabled() override;
  void onFrame() override;
  void onFrameEnd() override { follow(); }
  void onDragBegin(const PointerEvent&) override;
  void onDrag(const PointerEvent& event) override;
  void onDragEnd(const PointerEvent&) override;
  void onScroll(const PointerEvent& event) override;

  FIELDS((horizontal_, "horizontal"), (vertical_, "vertical"), (bar_, "bar"))

 protected:
  // Raises `moved` if the position has changed since the event was last raised, as by new content.
  virtual void follow();
  Vec2 maxOffset() const;
  Vec2 offset() const;
  void setOffset(Vec2 offset);

 private:
  void tellOfPull(Vec2 beyond);

  bool horizontal_ = false, vertical_ = true;
  bool bar_ = true;  // shows a thin scroll bar

  Ref<ScrollBar> scrollBar_;
  bool dragged_ = false;
  bool pulled_ = false;  // this drag has already gone beyond an end
  Vec2 speed_{0};        // units per second, after a flick
  std::optional<Vec2> followed_;
};

}  // namespace engine
