// The hero book: all heroes by race, the statistics of each kind of battle, and the player's own reviews. Choosing a
// hero or a line-up opens its page in their place.
#pragma once

#include <string>

#include "community/book/book_analytics_view.h"
#include "community/book/book_my_view.h"

class BookHeroInfoView;
class HeroFace;
class TabBar;

class BookView : public engine::Component {
  COMPONENT(BookView, engine::Component)

  struct InitData {
    BookAnalyticsView::Kind kind = BookAnalyticsView::Kind::Friendly;  // Friendly stands for the list of heroes
    BookAnalyticsView::Category category = BookAnalyticsView::Category::Hero;
    // Indices of the two selectors, e.g. a stage and its challenge, or a boss and its grade.
    int category1 = 0, category2 = 0;
    int heroId = 0, skinId = 0;
    bool showCommentView = false;
    int lineup1 = 0, lineup2 = 0, lineup3 = 0, lineup4 = 0, lineup5 = 0;
    FIELDS(kind, category, category1, category2, heroId, skinId, showCommentView, lineup1, lineup2, lineup3, lineup4,
           lineup5)
  };
  static std::string BuildInitData(BookAnalyticsView::Kind kind, BookAnalyticsView::Category category, int category1,
                                   int category2);
  // These open the book at the page of a hero or of a line-up. A hero's page shows the record if `showCommentView`,
  // otherwise the reviews.
  static std::string BuildInitData(int heroId, bool showCommentView, int skinid);
  static std::string BuildInitData(int lineup1, int lineup2, int lineup3, int lineup4, int lineup5);

  void OnClickDivisionButton(int division);
  // Named after the page that they leave: OnClickAnalytics opens the player's reviews, OnClickMy the statistics.
  void OnClickAnalytics();
  void OnClickMy();
  OPERATIONS(OnClickDivisionButton, OnClickAnalytics, OnClickMy)

  void OnClickFaceForTutorial();  // opens the first hero of mythology
  void InitScrollForTutorial();

  GameObject HistoryContent, MythlogyContent, LiteratureContent;
  GameObject ListView, HeroesView;
  engine::Ref<TabBar> Divisions;
  engine::Ref<BookAnalyticsView> AnanlyticsView;
  engine::Ref<BookMyView> MyView;
  engine::Ref<BookHeroInfoView> HeroInfoView;
  FIELDS(HistoryContent, MythlogyContent, LiteratureContent, ListView, HeroesView, Divisions, AnanlyticsView, MyView,
         HeroInfoView)

  void onCreated() override;
  void onEnabled() override;

 private:
  void InitAction(const std::string& data);
  void AddFaceList(const GameObject& list, int heroId);
  void showDivision(BookAnalyticsView::Kind division, BookAnalyticsView::Category category, int category1,
                    int category2);
  void show(BookAnalyticsView::Kind division);
  void showPage(bool shown);
  void hideList();
  BookHeroInfoView& pageOverList();

  void OnClickFace(const engine::Ref<HeroFace>& face);
  void OnClickHeroList(const BookAnalyticsView::AnalyticsHeroData& row);
  void OnClickLineupList(const BookAnalyticsView::AnalyticsLineupData& row);
  void OnClickMyHeroComment(const BookMyView::MyCommentHeroData& row);
  void OnClickMyLineupComment(const BookMyView::MyCommentLineupData& row);

  BookAnalyticsView::Kind nowDivision = BookAnalyticsView::Kind::Friendly;
  engine::Ref<HeroFace> beforeSelectFace;
};
