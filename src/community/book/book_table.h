// Base of the statistics and the player's own reviews: a list of heroes, one of line-ups, and titles that sort them.
// What the player chooses is requested first; titles and rows then change together.
#pragma once

#include <vector>

#include "community/book/book_records.h"
#include "core/base/game_object.h"
#include "core/ui/tab_bar.h"
#include "engine/base/event.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"

class BookTable : public engine::Component {
  COMPONENT(BookTable, engine::Component)

  engine::Event<BookStatistics::Kind> came;  // the rows of this division have arrived

  engine::Ref<TabBar> Categories;  // its pages are the two lists
  engine::Ref<engine::Text> CategoryHero, CategoryLineup;
  GameObject NotEnoughData;
  std::vector<engine::Ref<engine::Text>> HeroSubject, LineupSubject;  // index: SortKind; each has a child "Arrow"
  engine::Ref<engine::List> HeroScrollRect, LineupScrollRect;
  FIELDS(Categories, CategoryHero, CategoryLineup, NotEnoughData, HeroSubject, LineupSubject, HeroScrollRect,
         LineupScrollRect)

 protected:
  struct Query {
    BookStatistics::Kind kind = BookStatistics::Kind::MyComment;
    bool isOfLineups = false;
    int sort = 0;                                // SortKind of the subclass
    int category1Index = 0, category2Index = 0;  // only for statistics
  };

  static void playTouch();
  void showCategory(BookStatistics::Category category);  // sorted by its first title
  void sortBy(int sort);
  virtual void requestData(const Query&) {}
  // Returns the handler of a reply, which shows the query and calls `showRows`. After a failure everything stays.
  template <class View, class Row>
  auto shownBy(void (View::*showRows)(std::vector<Row>), const Query& query) {
    return whileAlive([this, showRows, query](const auto& reply) {
      if (!reply.IsSucceed()) return;
      came(query.kind);
      if (!activeAndEnabled()) return;  // the player has left the book
      now = query;
      showTitles();
      (static_cast<View*>(this)->*showRows)(reply.list);
    });
  }
  virtual void showTitles();
  // Returns the list of the present category, scrolled to its top.
  engine::List& listFor(std::size_t rows);

  Query now;  // what is shown

 private:
  void setSubjectColor();
};
