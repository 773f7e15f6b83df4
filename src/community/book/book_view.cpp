#include "community/book/book_view.h"

#include "engine/data/json.h"

std::string BookView::BuildInitData(BookAnalyticsView::Kind kind, BookAnalyticsView::Category category, int category1,
                                    int category2) {
  return engine::toJson(InitData{kind, category, category1, category2}, {.names = true});
}
