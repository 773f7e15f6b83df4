#include "engine/ui/layout.h"

#include <algorithm>
#include <numeric>
#include <span>

#include "engine/ui/theme.h"

namespace engine {

REGISTER(Layout)
REGISTER(DefaultLayout)
REGISTER(SpacedLayout)
REGISTER(Row)
REGISTER(Column)
REGISTER(Grid)

namespace {

using Part = std::span<Rectangle* const>;  // some or all of the children
using Lengths = std::vector<float>;

// Arranges children in a line: along axis 0 from the left, along axis 1 from the top.
struct Line {
  int axis;
  float spacing;
  Anchor align;

  float widthFor(Part children) const {
    if (axis == 0) return total(wantedWidths(children));
    float widest = 0;
    for (const Rectangle* const child : children) widest = std::max(widest, child->wantedWidth());
    return widest;
  }

  float heightFor(Part children, float width) const {
    const Lengths heights = wantedHeights(children, widths(children, width));
    return axis == 1 ? total(heights) : *std::max_element(heights.begin(), heights.end());
  }

  void arrange(Part children, Rect area) const {
    const Lengths across = widths(children, area.width);
    Lengths up = wantedHeights(children, across);
    if (axis == 1) fit(up, children, area.height);
    const float spare = axis == 0 ? area.width - total(across) : area.height - total(up);
    float x = area.x, top = area.top();
    if (axis == 0 && !align.stretches(0)) x += spare * align.low.x;
    if (axis == 1 && !align.stretches(1)) top -= spare * (1 - align.low.y);
    for (std::size_t i = 0; i < children.size(); ++i) {
      if (axis == 0 && !children[i]->isFixed(1))
        up[i] = align.stretches(1) ? area.height : std::min(up[i], area.height);
      const Vec2 size(across[i], up[i]);
      const Vec2 free = Vec2(area.width, area.height) - size;
      if (axis == 0) {
        children[i]->put({x, area.y + free.y * align.middle().y}, size);
        x += size.x + spacing;
      } else {
        children[i]->put({area.x + free.x * align.middle().x, top - size.y}, size);
        top -= size.y + spacing;
      }
    }
  }

 private:
  float total(const Lengths& lengths) const {
    return std::accumulate(lengths.begin(), lengths.end(), spacing * float(lengths.size() - 1));
  }

  static Lengths wantedWidths(Part children) {
    Lengths widths;
    for (const Rectangle* const child : children) widths.push_back(child->wantedWidth());
    return widths;
  }
  static Lengths wantedHeights(Part children, const Lengths& widths) {
    Lengths heights;
    for (std::size_t i = 0; i < children.size(); ++i) heights.push_back(children[i]->wantedHeight(widths[i]));
    return heights;
  }

  Lengths widths(Part children, float room) const {
    Lengths all = wantedWidths(children);
    if (axis == 0) {
      fit(all, children, room);
      return all;
    }
    for (std::size_t i = 0; i < children.size(); ++i)
      if (!children[i]->isFixed(0)) all[i] = align.stretches(0) ? room : std::min(all[i], room);
    return all;
  }

  // Fits the lengths of the children to that of the line. Spare space goes to children that grow; if none do and the
  // line stretches its children, all get the same length. If there is too little space, the children of a row shrink to
  // their minimum width, then further; in a column only those that grow, such as lists, shrink.
  void fit(Lengths& lengths, Part children, float room) const {
    const float spare = room - total(lengths);
    // Distributes `amount` by the given shares. Returns the rest that no child could take.
    const auto shareOut = [&](float amount, const auto& shareOf) {
      Lengths shares;
      for (std::size_t i = 0; i < children.size(); ++i)
        shares.push_back(children[i]->isFixed(axis) ? 0 : shareOf(*children[i], lengths[i]));
      const float all = std::accumulate(shares.begin(), shares.end(), 0.f);
      if (all <= 0) return amount;
      const float taken = std::max(amount, -all);
      for (std::size_t i = 0; i < lengths.size(); ++i) lengths[i] += taken * shares[i] / all;
      return amount - taken;
    };
    const auto growth = [](const Rectangle& child, float) { return child.grow(); };
    const auto whole = [](const Rectangle&, float length) { return length; };
    const auto reserve = [](const Rectangle& child, float length) {
      return std::max(0.f, length - child.leastWidth());
    };
    const auto wholeOfGrowing = [](const Rectangle& child, float length) { return child.grow() > 0 ? length : 0; };
    if (spare > 0 && shareOut(spare, growth) > 0 && align.stretches(axis)) makeEven(lengths, children, room);
    if (spare < 0 && axis == 0) shareOut(shareOut(spare, reserve), whole);
    if (spare < 0 && axis == 1) shareOut(spare, wholeOfGrowing);
  }

  void makeEven(Lengths& lengths, Part children, float room) const {
    float free = room - spacing * float(children.size() - 1);
    int count = 0;
    for (std::size_t i = 0; i < children.size(); ++i) {
      if (children[i]->isFixed(axis))
        free -= lengths[i];
      else
        ++count;
    }
    for (std::size_t i = 0; i < children.size(); ++i)
      if (!children[i]->isFixed(axis)) lengths[i] = free / float(count);
  }
};

Line column(float alignUp) { return {1, theme().spacing, {{0, alignUp}, {1, alignUp}}}; }

// Splits the children into columns, in their order, each as full as `height` allows. Lists count with the small
// height to which they can shrink.
void split(Part children, float width, float height, std::vector<Part>& columns) {
  constexpr float leastList = 160;
  columns.clear();
  std::size_t first = 0;
  float used = 0;
  for (std::size_t i = 0; i < children.size(); ++i) {
    const Rectangle& child = *children[i];
    const float wanted = child.wantedHeight(width), least = child.grow() > 0 ? std::min(wanted, leastList) : wanted;
    if (used + least > height && i > first) {
      columns.push_back(children.subspan(first, i - first));
      first = i;
      used = 0;
    }
    used += least + theme().spacing;
  }
  columns.push_back(children.subspan(first));
}

}  // namespace

float Layout::leastWidthFor(const Children& children) const {
  float widest = 0;
  for (const Rectangle* const child : children) widest = std::max(widest, child->leastWidth());
  return widest;
}

Vec2 Layout::sizeFor(const Rectangle& child, Vec2 room) const {
  const float width = child.isFixed(0) ? child.wantedWidth() : std::min(child.wantedWidth(), room.x);
  return {width, child.wantedHeight(width)};
}

float DefaultLayout::widthFor(const Children& children) const { return column(0.5f).widthFor(children); }
float DefaultLayout::heightFor(const Children& children, float width) const {
  return column(0.5f).heightFor(children, width);
}

// Uses several columns if one is too high, so that everything can be reached.
void DefaultLayout::arrange(const Children& children, Rect area) const {
  constexpr int most = 6;
  const float gap = theme().spacing, widest = std::max(theme().readableWidth, widthFor(children));
  std::vector<Part> columns;
  float width = 0;
  for (int count = 1; count <= most; ++count) {
    if (count == 2) area = inset(area, {gap, gap, gap, gap});
    width = std::min(widest, (area.width + gap) / float(count) - gap);
    split(children, width, area.height, columns);
    if (int(columns.size()) <= count) break;
  }
  float x = area.center().x - (float(columns.size()) * (width + gap) - gap) / 2;
  for (const Part part : columns) {
    column(columns.size() == 1 ? 0.5f : 1).arrange(part, {x, area.y, width, area.height});
    x += width + gap;
  }
}

void SpacedLayout::setSpacing(float spacing) {
  if (spacing_ == spacing) return;
  spacing_ = spacing;
  rectangle().childrenChanged();
}

void SpacedLayout::setPadding(const Sides& padding) {
  if (padding_ == padding) return;
  padding_ = padding;
  rectangle().childrenChanged();
}

float SpacedLayout::spacing() const { return spacing_.value_or(theme().spacing); }

namespace {

Line lineOf(int axis, float spacing, const std::optional<Anchor>& align) {
  const Anchor usual = axis == 0 ? Anchor{{0, 0.5f}, {0, 0.5f}} : Anchor{{0, 1}, {1, 1}};
  return {axis, spacing, align.value_or(usual)};
}

}  // namespace

float Row::widthFor(const Children& children) const { return lineOf(0, spacing(), align_).widthFor(children); }
float Row::leastWidthFor(const Children& children) const {
  float sum = spacing() * float(children.size() - 1);
  for (const Rectangle* const child : children) sum += child->leastWidth();
  return sum;
}
float Row::heightFor(const Children& children, float width) const {
  return lineOf(0, spacing(), align_).heightFor(children, width);
}
void Row::arrange(const Children& children, Rect area) const { lineOf(0, spacing(), align_).arrange(children, area); }

float Column::widthFor(const Children& children) const { return lineOf(1, spacing(), align_).widthFor(children); }
float Column::heightFor(const Children& children, float width) const {
  return lineOf(1, spacing(), align_).heightFor(children, width);
}
void Column::arrange(const Children& children, Rect area) const {
  lineOf(1, spacing(), align_).arrange(children, area);
}

void Grid::setCell(Vec2 size) {
  if (cell_ == size) return;
  cell_ = size;
  rectangle().childrenChanged();
}

Vec2 Grid::cellFor(const Children& children) const {
  Vec2 cell = cell_;
  for (const Rectangle* const child : children)
    if (cell_.x <= 0) cell.x = std::max(cell.x, child->wantedWidth());
  for (const Rectangle* const child : children)
    if (cell_.y <= 0) cell.y = std::max(cell.y, child->wantedHeight(cell.x));
  return cell;
}

int Grid::columnsFor(const Children& children, float width) const {
  if (columns_ > 0) return columns_;
  const float step = cellFor(children).x + spacing();
  // With a tolerance for rounding errors, so that cells fit into a width that was computed from them.
  const float fitting = step > 0 ? (width + spacing()) / step + 0.001f : 1;
  return int(std::clamp(fitting, 1.f, float(children.size())));
}

float Grid::widthFor(const Children& children) const {
  const int columns = columns_ > 0 ? columns_ : int(children.size());
  return float(columns) * (cellFor(children).x + spacing()) - spacing();
}

float Grid::heightFor(const Children& children, float width) const {
  const int columns = columnsFor(children, width), rows = (int(children.size()) + columns - 1) / columns;
  return float(rows) * (cellFor(children).y + spacing()) - spacing();
}

void Grid::arrange(const Children& children, Rect area) const {
  const Anchor align = align_.value_or(Anchor{{0, 1}, {0, 1}});
  const int columns = columnsFor(children, area.width);
  Vec2 cell = cellFor(children);
  if (align.stretches(0)) cell.x = (area.width + spacing()) / float(columns) - spacing();
  const Vec2 step = cell + spacing();
  const Vec2 used(float(columns) * step.x - spacing(), heightFor(children, area.width));
  const float x = area.x + (area.width - used.x) * align.low.x;
  const float top = area.top() - (area.height - used.y) * (1 - align.high.y);
  for (int i = 0; i < int(children.size()); ++i) {
    const Vec2 corner(x + float(i % columns) * step.x, top - float(i / columns) * step.y - cell.y);
    children[std::size_t(i)]->put(corner, cell);
  }
}

}  // namespace engine
