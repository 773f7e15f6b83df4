#include "community/book/book_view.h"

#include "engine/data/json.h"

std::string BookView::BuildInitData(BookAnalyticsView::Kind kind, BookAnalyticsView::Category category, int category1,
                                    int category2) {
  return engine::toJson(InitData{kind, category, category1, category2}, {.names = true});
}

std::string BookView::BuildInitData(int heroId, bool showCommentView, int skinid) {
  return engine::toJson(InitData{.heroId = heroId, .skinId = skinid, .showCommentView = showCommentView},
                        {.names = true});
}

std::string BookView::BuildInitData(int lineup1, int lineup2, int lineup3, int lineup4, int lineup5) {
  return engine::toJson(InitData{.category = BookAnalyticsView::Category::Lineup,
                                 .lineup1 = lineup1,
                                 .lineup2 = lineup2,
                                 .lineup3 = lineup3,
                                 .lineup4 = lineup4,
                                 .lineup5 = lineup5},
                        {.names = true});
}
