// Shows a part of something larger, which is its first child. Dragged, thrown or wheeled along, or moved by a scroll
// bar that is another of its children.
#pragma once

#include "engine/base/event.h"
#include "engine/ui/layout.h"

namespace engine {

struct PointerEvent;
class ScrollBar;

class ScrollView : public Layout {
  COMPONENT(ScrollView, Layout)

  // Raised when another part comes into sight, with the new position.
  Event<Vec2> moved;
  // The player asks for more than there is: by a pull beyond the lower or right end, once a drag, or by a step of the
  // wheel at it.
  Event<> pulledPastEnd;

  // From 0 to 1: the left or bottom end, and the right or top.
  Vec2 position() const;
  float horizontal() const { return position().x; }
  float vertical() const { return position().y; }
  void setHorizontal(float share);
  void setVertical(float share);
  // Which ways it can be moved.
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
  void onEnabled() override;
  void onDisabled() override;
  void onFrame() override;
  void onDragBegin(const PointerEvent&) override;
  void onDrag(const PointerEvent& event) override;
  void onDragEnd(const PointerEvent&) override;
  void onScroll(const PointerEvent& event) override;

  FIELDS((horizontal_, "horizontal"), (vertical_, "vertical"), (bar_, "bar"))

  // Tells listeners when anything has moved the content since the last call: once a frame, when all else has run.
  static void followAll();

 protected:
  virtual void follow();
  Vec2 room() const;
  Vec2 offset() const;
  void setOffset(Vec2 offset);

 private:
  void tellOfPull(Vec2 beyond);

  bool horizontal_ = false, vertical_ = true;
  bool bar_ = true;  // a thin line that tells where one is

  Ref<ScrollBar> scrollBar_;
  bool dragged_ = false;
  bool pulled_ = false;  // this drag has been told of
  Vec2 speed_{0};        // units a second, after it was let go
  std::optional<Vec2> followed_;
};

}  // namespace engine
