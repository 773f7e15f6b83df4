// Base of the statistics and the player's own reviews: a list of heroes, one of line-ups, and titles that sort them.
#pragma once

#include <vector>

#include "community/book/book_records.h"
#include "core/base/game_object.h"
#include "core/ui/tab_bar.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"

class BookTable : public engine::Component {
  COMPONENT(BookTable, engine::Component)

  engine::Ref<TabBar> Categories;  // its pages are the two lists
  engine::Ref<engine::Text> CategoryHero, CategoryLineup;
  GameObject NotEnoughData;
  std::vector<engine::Ref<engine::Text>> HeroSubject, LineupSubject;  // index: SortKind; each has a child "Arrow"
  engine::Ref<engine::List> HeroScrollRect, LineupScrollRect;
  FIELDS(Categories, CategoryHero, CategoryLineup, NotEnoughData, HeroSubject, LineupSubject, HeroScrollRect,
         LineupScrollRect)

 protected:
  static void playTouch();
  // Shows a category, sorted by its first title. The rows are requested after a short delay.
  void showCategory(BookStatistics::Category category);
  void sortBy(int sort);
  void requestNow();
  bool isOfLineups() const { return nowCategory == BookStatistics::Category::Lineup; }
  // Returns the list of the present category, scrolled to its top.
  engine::List& listFor(std::size_t rows);
  virtual void requestData() {}

  BookStatistics::Category nowCategory = BookStatistics::Category::None;
  int nowSort = -1;  // SortKind of the subclass

 private:
  void setSubjectColor();
};
