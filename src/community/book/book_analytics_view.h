// How heroes and line-ups fare in one kind of battle, narrowed down by one or two selectors.
#pragma once

#include <array>
#include <string>

#include "community/book/book_table.h"

class BookAnalyticsView : public BookTable, public BookStatistics {
  COMPONENT(BookAnalyticsView, BookTable)

  static constexpr std::array GRADE{"E", "D", "C", "B", "A", "S"};

  // One position of a selector: what it reads, and what the server gets for it.
  struct Choice {
    std::string text;
    int packet = 0;
  };
  struct Selectors {
    std::vector<Choice> first, second;
  };
  static Selectors selectorsOf(Kind kind);

  // An index that its selector doesn't have counts as the nearest one.
  void SetData(Kind kind, Category category = Category::Hero, int category1 = 0, int category2 = 0);

  void OnClickCategory(int category);
  void OnClickCategory1Prev() { moveTo(category1Index - 1, category2Index); }
  void OnClickCategory1Next() { moveTo(category1Index + 1, category2Index); }
  void OnClickCategory2Prev() { moveTo(category1Index, category2Index - 1); }
  void OnClickCategory2Next() { moveTo(category1Index, category2Index + 1); }
  void OnClickComment() { sortBy(int(SortKind::Vote)); }
  void OnClickUse() { sortBy(int(SortKind::UseRate)); }
  void OnClickWin() { sortBy(int(SortKind::WinRate)); }
  void OnClickGiveDamage() { sortBy(int(SortKind::GiveDamage)); }
  void OnClickGetDamage() { sortBy(int(SortKind::GetDamage)); }
  OPERATIONS(OnClickCategory, OnClickCategory1Prev, OnClickCategory1Next, OnClickCategory2Prev, OnClickCategory2Next,
             OnClickComment, OnClickUse, OnClickWin, OnClickGiveDamage, OnClickGetDamage)

  engine::Ref<engine::Text> Category1, Category2;
  GameObject Category2Panel;
  FIELDS(Category1, Category2, Category2Panel)

 private:
  void moveTo(int first, int second);
  void setCategoryText();
  int getCategory1Packet() const;
  int getCategory2Packet() const;
  void requestData() override;
  void showHeroes(std::vector<AnalyticsHeroData> rows);
  void showLineups(std::vector<AnalyticsLineupData> rows);

  Kind nowKind = Kind::World;
  Selectors selectors;
  int category1Index = 0, category2Index = 0;
};
