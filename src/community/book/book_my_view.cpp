#include "community/book/book_my_view.h"

#include "community/book/book_rows.h"
#include "community/book/review_requests.h"
#include "engine/ui/list.h"

using namespace engine;

REGISTER(BookMyView)

void BookMyView::OnClickCategory(int category) {
  playTouch();
  showCategory(Category(category));
}

void BookMyView::requestData(const Query& query) {
  const SortKind sort = SortKind(query.sort);
  if (query.isOfLineups)
    AnalyticsHeroLineUpReviewMyList::Request(sort, 1, shownBy(&BookMyView::showLineups, query));
  else
    AnalyticsHeroReviewMyList::Request(sort, 1, shownBy(&BookMyView::showHeroes, query));
}

void BookMyView::showHeroes(std::vector<MyCommentHeroData> rows) {
  book::keepKnownHeroes(rows);
  listFor(rows.size()).setRows<BookMyHeroComment>(rows);
}

void BookMyView::showLineups(std::vector<MyCommentLineupData> rows) {
  book::keepKnownLineups(rows);
  listFor(rows.size()).setRows<BookMyLineupComment>(rows);
}
