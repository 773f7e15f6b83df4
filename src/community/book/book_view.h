// The hero book. So far only how to ask it for its pages.
#pragma once

#include <string>

#include "community/book/book_records.h"

class BookView {
 public:
  struct InitData {
    BookAnalyticsView::Kind kind = BookAnalyticsView::Kind::Friendly;  // this one stands for the list of heroes
    BookAnalyticsView::Category category = BookAnalyticsView::Category::Hero;
    int category1 = 0, category2 = 0;  // within the kind, from 0: a stage and its challenge, a boss and its rank
    int heroId = 0, skinId = 0;
    bool showCommentView = false;
    int lineup1 = 0, lineup2 = 0, lineup3 = 0, lineup4 = 0, lineup5 = 0;
    FIELDS(kind, category, category1, category2, heroId, skinId, showCommentView, lineup1, lineup2, lineup3, lineup4,
           lineup5)
  };
  static std::string BuildInitData(BookAnalyticsView::Kind kind, BookAnalyticsView::Category category, int category1,
                                   int category2);
  // The page of a hero, on its record or else on its reviews; and that of a line-up.
  static std::string BuildInitData(int heroId, bool showCommentView, int skinid);
  static std::string BuildInitData(int lineup1, int lineup2, int lineup3, int lineup4, int lineup5);
};
