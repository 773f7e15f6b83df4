// What the statistics and the player's own reviews have alike: a list of heroes, one of line-ups, and titles to sort
// them by.
#pragma once

#include <vector>

#include "community/book/book_records.h"
#include "core/base/game_object.h"
#include "core/ui/tab_bar.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"

class BookTable : public engine::Component {
  COMPONENT(BookTable, engine::Component)

  engine::Ref<TabBar> Categories;  // its pages are the two lists with their titles
  engine::Ref<engine::Text> CategoryHero, CategoryLineup;
  GameObject NotEnoughData;
  std::vector<engine::Ref<engine::Text>> HeroSubject, LineupSubject;  // by sort; each has an "Arrow"
  engine::Ref<engine::List> HeroScrollRect, LineupScrollRect;
  FIELDS(Categories, CategoryHero, CategoryLineup, NotEnoughData, HeroSubject, LineupSubject, HeroScrollRect,
         LineupScrollRect)

 protected:
  static void playTouch();
  // On its first sort; the rows are asked for a moment later.
  void showCategory(BookStatistics::Category category);
  void sortBy(int sort);
  void requestNow();
  bool isOfLineups() const { return nowCategory == BookStatistics::Category::Lineup; }
  // The list of the present category, at its top.
  engine::List& listFor(std::size_t rows);
  virtual void requestData() {}

  BookStatistics::Category nowCategory = BookStatistics::Category::None;
  int nowSort = -1;  // of the subclass's SortKind

 private:
  void setSubjectColor();
};
