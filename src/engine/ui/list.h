// Scrolling list that only creates as many cells as are visible. Its first child is the template of the cells.
//
//   list->setRows<RankCell>(ranks);                                       calls SetData(row) on each visible cell
//   list->setRows(ranks, [](RankCell& cell, const Rank& rank) { ... });   fills a cell in any other way
#pragma once

#include <any>
#include <functional>
#include <memory>

#include "engine/ui/scroll_view.h"

namespace engine {

namespace detail {

template <class T>
struct ShowArguments;
template <class Show, class Cell, class Row>
struct ShowArguments<void (Show::*)(Cell&, Row) const> {
  using CellType = Cell;
};

}  // namespace detail

class List : public ScrollView {
  COMPONENT(List, ScrollView)

  template <class Cell, class Row>
  void setRows(std::vector<Row> rows) {
    setRows(std::move(rows), [](Cell& cell, const Row& row) { cell.SetData(row); });
  }
  template <class Row, class Show>
  void setRows(std::vector<Row> rows, Show show) {
    using Shown = typename detail::ShowArguments<decltype(&Show::operator())>::CellType;
    const auto kept = std::make_shared<std::vector<Row>>(std::move(rows));
    rows_ = kept;
    fill(int(kept->size()), [kept, show](SceneObject& cell, int index) {
      show(*cell.getInChildren<Shown>(), (*kept)[std::size_t(index)]);
    });
  }
  // Adds rows at the end, of the type that was given to setRows.
  template <class Row>
  void append(const std::vector<Row>& more) {
    auto& rows = *std::any_cast<const std::shared_ptr<std::vector<Row>>&>(rows_);
    rows.insert(rows.end(), more.begin(), more.end());
    setCount(int(rows.size()));
  }
  int rowCount() const { return count_; }
  // Fills the visible cells again.
  void redraw();
  // Scrolls just as far as needed to show the whole row.
  void show(int row);

  Ref<Rectangle> content() const override;
  void onCreated() override;

  FIELDS((spacing_, "spacing"), (columns_, "columns"))

 protected:
  void follow() override;

 private:
  using Fill = std::function<void(SceneObject& cell, int row)>;
  struct Cell {
    Ref<SceneObject> object;
    int row;  // -1: unused
  };
  // Sizes and distances of the cells at the list's current width.
  struct Measure {
    Vec2 cell{0}, step{0};
    int columns = 1;
    bool operator==(const Measure&) const = default;
  };

  void fill(int count, Fill show);
  void setCount(int count);
  void makeSheet();
  Measure measure() const;
  float gap() const;
  int lineCount() const;
  float top(int row) const;
  std::vector<int> rowsInSight() const;
  void place(const Cell& cell) const;
  void update();

  std::optional<float> spacing_;
  int columns_ = 1;

  std::any rows_;
  int count_ = 0;
  Fill fill_;
  Ref<SceneObject> template_, sheet_;
  std::vector<Cell> cells_;
  Measure measure_;
};

}  // namespace engine
