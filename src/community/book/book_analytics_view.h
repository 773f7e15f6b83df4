// The hero book's statistics: how heroes and line-ups do in one kind of battle, which one or two selectors narrow down.
#pragma once

#include <array>
#include <string>

#include "community/book/book_table.h"

class BookAnalyticsView : public BookTable, public BookStatistics {
  COMPONENT(BookAnalyticsView, BookTable)

  static constexpr std::array GRADE{"E", "D", "C", "B", "A", "S"};

  // One option of a selector: its text, and the value for the request.
  struct Choice {
    std::string text;
    int packet = 0;
  };
  struct Selectors {
    std::vector<Choice> first, second;
  };
  static Selectors selectorsOf(Kind kind);

  // Indices outside their selector are clamped.
  void SetData(Kind kind, Category category = Category::Hero, int category1 = 0, int category2 = 0);

  void OnClickCategory(int category);
  void OnClickCategory1Prev() { moveTo(now.category1Index - 1, now.category2Index); }
  void OnClickCategory1Next() { moveTo(now.category1Index + 1, now.category2Index); }
  void OnClickCategory2Prev() { moveTo(now.category1Index, now.category2Index - 1); }
  void OnClickCategory2Next() { moveTo(now.category1Index, now.category2Index + 1); }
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
  void showTitles() override;
  void requestData(const Query& query) override;
  void showHeroes(std::vector<AnalyticsHeroData> rows);
  void showLineups(std::vector<AnalyticsLineupData> rows);
};
