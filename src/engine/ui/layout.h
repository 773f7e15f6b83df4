// Base class of layouts, which arrange the children that have no anchor. Hidden children take no space.
#pragma once

#include <optional>
#include <vector>

#include "engine/ui/element.h"

namespace engine {

using Children = std::vector<Rectangle*>;

class Layout : public Element {
  COMPONENT(Layout, Element)

  virtual float widthFor(const Children&) const { return 0; }
  // The width below which children are cut off.
  virtual float leastWidthFor(const Children& children) const;
  virtual float heightFor(const Children&, float) const { return 0; }
  // Places the children within `area`, which is relative to the element's lower left corner.
  virtual void arrange(const Children&, Rect) const {}
  // Whether the layout decides the positions of children even if code sets other ones.
  virtual bool fixesPositions() const { return true; }
  // The size of a child that has its own position but no anchor, and so isn't arranged.
  virtual Vec2 sizeFor(const Rectangle& child, Vec2 room) const;
  // The anchor of children that have none of their own; nullopt if this layout arranges them.
  virtual std::optional<Anchor> anchorForChildren() const { return {}; }
};

// The default layout, used by elements without one: a centred column of readable width, or several columns if one would
// be too high.
class DefaultLayout : public Layout {
  COMPONENT(DefaultLayout, Layout)

  float widthFor(const Children& children) const override;
  float heightFor(const Children& children, float width) const override;
  void arrange(const Children& children, Rect area) const override;
  bool fixesPositions() const override { return false; }
};

// Base class of rows, columns and grids. The defaults of spacing and padding come from the theme. `align` is the
// position of the children if there is spare space; "stretch" lets them fill it.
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

// Arranges children from left to right. By default they have their preferred height and are centred vertically.
class Row : public SpacedLayout {
  COMPONENT(Row, SpacedLayout)

  float widthFor(const Children& children) const override;
  float leastWidthFor(const Children& children) const override;
  float heightFor(const Children& children, float width) const override;
  void arrange(const Children& children, Rect area) const override;
};

// Arranges children from top to bottom. By default they are as wide as the column.
class Column : public SpacedLayout {
  COMPONENT(Column, SpacedLayout)

  float widthFor(const Children& children) const override;
  float heightFor(const Children& children, float width) const override;
  void arrange(const Children& children, Rect area) const override;
};

// Arranges children row by row in cells of one size: by default that of the largest child, and as many columns as fit.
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
