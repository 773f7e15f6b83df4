/*
 * Keeps a pool of cell objects bound to the rows in sight, rather than one object per row. New
 * rows, a changed count and follow all lead to update, which measures the cells, lists the rows in
 * sight and hands cells whose rows have left to rows that came in. Only these rows go through the
 * callback. Until both the sheet and a callback exist, update does nothing.
 */
#include "engine/ui/list.h"

#include <algorithm>

#include "engine/scene/world.h"

namespace engine {

REGISTER(List)

void List::onCreated() {
  ScrollView::onCreated();
  if (object().childCount() > 0) makeSheet();
}

// Hides the cell that is the template, and creates the sheet on which the cells are placed.
void List::makeSheet() {
  if (sheet_) return;
  template_ = object().child(0);
  if (!template_ || !template_->rectangle())
    throw std::logic_error(object().path() + ": a list needs a cell with a rectangle as its first child");
  template_->setActive(false);
  destroy(object().find("Sheet"));  // exists if this list is a copy of one in use
  sheet_ = create("Sheet", object());
  sheet_->getOrAdd<Element>();
}

Ref<Rectangle> List::content() const { return sheet_ ? sheet_->rectangle() : nullptr; }

void List::fill(int count, Fill show) {
  makeSheet();
  fill_ = std::move(show);
  // Frees every cell, so that rows which were already in sight also go through the new callback.
  for (Cell& cell : cells_) cell.row = -1;
  setCount(count);
}

void List::setCount(int count) {
  count_ = count;
  // An empty measure never equals a real one, whose cell is at least 1 high, so update sees a
  // change and sets the sheet's height for the new count.
  measure_ = {};
  update();
  setOffset(glm::clamp(offset(), Vec2(0), maxOffset()));
}

void List::redraw() {
  // The loop runs over a copy, because a callback may change cells_.
  for (const Cell& cell : std::vector(cells_))
    if (cell.row >= 0 && cell.object) fill_(*cell.object, cell.row);
}

List::Measure List::measure() const {
  const Rectangle& pattern = *template_->rectangle();
  Measure m;
  m.columns = std::max(columns_, 1);
  // An inner width of 320, a gap of 10 and 3 columns give cells of 330 / 3 - 10 = 100.
  m.cell.x =
      pattern.isFixed(0) ? pattern.wantedWidth() : (rectangle().inner().width + gap()) / float(m.columns) - gap();
  m.cell.y = std::max(1.f, pattern.wantedHeight(m.cell.x));
  m.step = m.cell + gap();
  return m;
}

float List::gap() const { return spacing_.value_or(theme().spacing); }
// Rounds up: 7 rows in 3 columns take (7 + 2) / 3 = 3 lines.
int List::lineCount() const { return (count_ + measure_.columns - 1) / measure_.columns; }

// Distance from the top of the sheet to the top of a row.
float List::top(int row) const { return float(row / measure_.columns) * measure_.step.y; }

void List::place(const Cell& cell) const {
  Rectangle& rectangle = *cell.object->rectangle();
  rectangle.setAnchor(Anchor{{0, 1}, {0, 1}});
  rectangle.setSize(measure_.cell);
  rectangle.setAnchoredPosition({float(cell.row % measure_.columns) * measure_.step.x, -top(cell.row)});
}

void List::follow() {
  ScrollView::follow();
  update();
}

std::vector<int> List::rowsInSight() const {
  const float above = std::max(0.f, sheet_->rectangle()->anchoredPosition().y),
              below = above + rectangle().inner().height;
  const int lines = lineCount();
  std::vector<int> rows;
  for (int line = int(above / measure_.step.y); line < lines && float(line) * measure_.step.y < below; ++line)
    for (int column = 0; column < measure_.columns; ++column)
      if (const int row = line * measure_.columns + column; row < count_) rows.push_back(row);
  return rows;
}

// Shows a cell for each visible row. Cells whose rows are no longer visible are reused.
void List::update() {
  if (!sheet_ || !fill_) return;
  const Measure before = std::exchange(measure_, measure());
  const bool resized = before != measure_;
  if (resized) sheet_->rectangle()->setHeight(std::max(0.f, float(lineCount()) * measure_.step.y - gap()));
  std::vector<int> missing = rowsInSight();
  std::erase_if(cells_, [](const Cell& cell) { return !cell.object; });
  for (Cell& cell : cells_) {
    // A row found in the list keeps its cell and content. What remains in `missing` has no cell
    // yet.
    if (std::erase(missing, cell.row) == 0) cell.row = -1;
    if (resized && cell.row >= 0) place(cell);
  }
  for (const int row : missing) {
    auto cell = std::find_if(cells_.begin(), cells_.end(), [](const Cell& c) { return c.row < 0; });
    if (cell == cells_.end()) cell = cells_.insert(cell, {copy(template_, sheet_), -1});
    cell->row = row;
    cell->object->name = template_->name + " " + std::to_string(row);
    place(*cell);
    const Ref<SceneObject> object = cell->object;
    object->setActive(true);
    fill_(*object, row);
  }
  // Comes last, since the loop above may have given free cells to new rows.
  for (const Cell& cell : cells_)
    if (cell.row < 0) cell.object->setActive(false);
}

void List::show(int row) {
  update();
  const float first = top(row), last = first + measure_.cell.y, height = rectangle().inner().height;
  const float now = content()->anchoredPosition().y;
  // In a view 200 high at 0, a row from 300 to 340 moves the sheet to 140.
  if (first < now) content()->setAnchoredPosition({0, first});
  if (last > now + height) content()->setAnchoredPosition({0, last - height});
  follow();
}

}  // namespace engine
