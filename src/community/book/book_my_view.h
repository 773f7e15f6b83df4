// The hero book's page of the reviews that the player has written.
#pragma once

#include "community/book/book_table.h"

class BookMyView : public BookTable, public BookOwnReviews {
  COMPONENT(BookMyView, BookTable)
  using Category = BookStatistics::Category;

  void SetData() { showCategory(Category::Hero); }
  void refresh() { requestData(now); }

  void OnClickCategory(int category);
  void OnClickDate() { sortBy(int(SortKind::Date)); }
  void OnClickRecommend() { sortBy(int(SortKind::Recommend)); }
  void OnClickNotRecommend() { sortBy(int(SortKind::NotRecommend)); }
  OPERATIONS(OnClickCategory, OnClickDate, OnClickRecommend, OnClickNotRecommend)

 private:
  void requestData(const Query& query) override;
  void showHeroes(std::vector<MyCommentHeroData> rows);
  void showLineups(std::vector<MyCommentLineupData> rows);
};
