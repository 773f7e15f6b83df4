// How an element arranges the children that have no anchor of their own. Hidden ones take no room.
#pragma once

#include <optional>
#include <vector>

#include "engine/ui/element.h"

namespace engine {

using Children = std::vector<Rectangle*>;

class Layout : public Element {
  COMPONENT(Layout, Element)

  virtual float widthFor(const Children&) const { return 0; }
  // Below that width children are cut.
  virtual float leastWidthFor(const Children& children) const;
  virtual float heightFor(const Children&, float) const { return 0; }
  // `area` is counted from the element's lower left corner.
  virtual void arrange(const Children&, Rect) const {}
  // Whether children stay in their places, whatever position others write to them.
  virtual bool holds() const { return true; }
  // How large a child is that was moved out of its place.
  virtual Vec2 sizeFor(const Rectangle& child, Vec2 room) const;
  // What children hold on to that have no anchor of their own; none when this arranges them.
  virtual std::optional<Anchor> anchorForChildren() const { return {}; }
};

// What an element does that has no layout: a column of readable width, in the middle, or several when one is too high.
class Pile : public Layout {
  COMPONENT(Pile, Layout)

  float widthFor(const Children& children) const override;
  float heightFor(const Children& children, float width) const override;
  void arrange(const Children& children, Rect area) const override;
  bool holds() const override { return false; }
};

// Common to rows, columns and grids. Spacing and padding are the theme's unless they are given. `align` says where the
// children stand when there is room left, and "stretch" that they fill it.
class SpacedLayout : public Layout {
  COMPONENT(SpacedLayout, Layout)

  void setSpacing(float spacing);
  void setPadding(const Sides& padding);
  const Sides* padding() const override { return padding_ ? &*padding_ : nullptr; }

  FIELDS((spacing_, "spacing"), (padding_, "padding"), (align_, "align"))

 protected:
  float spacing() const;

  std::optional<float> spacing_;
  std::optional<Sides> padding_;
  std::optional<Anchor> align_;
};

// From left to right, as high as they want to be, in the row's middle.
class Row : public SpacedLayout {
  COMPONENT(Row, SpacedLayout)

  float widthFor(const Children& children) const override;
  float leastWidthFor(const Children& children) const override;
  float heightFor(const Children& children, float width) const override;
  void arrange(const Children& children, Rect area) const override;
};

// From the top down, as wide as the column.
class Column : public SpacedLayout {
  COMPONENT(Column, SpacedLayout)

  float widthFor(const Children& children) const override;
  float heightFor(const Children& children, float width) const override;
  void arrange(const Children& children, Rect area) const override;
};

// Cells of one size, row by row. Without a size, all are as large as the largest wants to be; without a number of
// columns, as many as fit.
class Grid : public SpacedLayout {
  COMPONENT(Grid, SpacedLayout)

  void setCell(Vec2 size);

  float widthFor(const Children& children) const override;
  float heightFor(const Children& children, float width) const override;
  void arrange(const Children& children, Rect area) const override;

  FIELDS((cell_, "cell"), (columns_, "columns"))

 private:
  Vec2 cellFor(const Children& children) const;
  int columnsFor(const Children& children, float width) const;

  Vec2 cell_{0};
  int columns_ = 0;
};

}  // namespace engine
