// Rows for the statistics and for the player's own reviews. OnClickAction is sent when a row is pressed.
#pragma once

#include <vector>

#include "community/book/book_builds.h"
#include "community/book/book_records.h"
#include "core/base/id_list.h"
#include "engine/base/event.h"
#include "engine/base/log.h"

class BookAnalyticsHero : public engine::Component {
  COMPONENT(BookAnalyticsHero, engine::Component)

  static inline engine::Event<const BookStatistics::AnalyticsHeroData&> OnClickAction;
  void SetData(const BookStatistics::AnalyticsHeroData& row);
  void OnClick() { OnClickAction(data); }
  OPERATIONS(OnClick)

  engine::Ref<engine::Image> HeroFaceImage;
  engine::Ref<engine::Text> Rank, HeroName, Comment, Use, Win, GiveDamage, GetDamage;
  FIELDS(HeroFaceImage, Rank, HeroName, Comment, Use, Win, GiveDamage, GetDamage)

 private:
  BookStatistics::AnalyticsHeroData data;
};

class BookAnalyticsLineup : public engine::Component {
  COMPONENT(BookAnalyticsLineup, engine::Component)

  static inline engine::Event<const BookStatistics::AnalyticsLineupData&> OnClickAction;
  void SetData(const BookStatistics::AnalyticsLineupData& row);
  void OnClick() { OnClickAction(data); }
  OPERATIONS(OnClick)

  std::vector<engine::Ref<engine::Image>> Lineup;
  engine::Ref<engine::Image> Chain1, Chain2, Chain3;
  engine::Ref<engine::Text> Rank, Comment, Use, Win;
  FIELDS(Lineup, Chain1, Chain2, Chain3, Rank, Comment, Use, Win)

 private:
  BookStatistics::AnalyticsLineupData data;
};

class BookMyHeroComment : public engine::Component {
  COMPONENT(BookMyHeroComment, engine::Component)

  static inline engine::Event<const BookOwnReviews::MyCommentHeroData&> OnClickAction;
  void SetData(const BookOwnReviews::MyCommentHeroData& row);
  void OnClick() { OnClickAction(data); }
  OPERATIONS(OnClick)

  engine::Ref<engine::Image> HeroFaceImage;
  engine::Ref<engine::Text> RegisterDate, HeroName, Comment, RecommendCount, NotRecommendCount;
  FIELDS(HeroFaceImage, RegisterDate, HeroName, Comment, RecommendCount, NotRecommendCount)

 private:
  BookOwnReviews::MyCommentHeroData data;
};

class BookMyLineupComment : public engine::Component {
  COMPONENT(BookMyLineupComment, engine::Component)

  static inline engine::Event<const BookOwnReviews::MyCommentLineupData&> OnClickAction;
  void SetData(const BookOwnReviews::MyCommentLineupData& row);
  void OnClick() { OnClickAction(data); }
  OPERATIONS(OnClick)

  std::vector<engine::Ref<engine::Image>> Lineup;
  engine::Ref<engine::Text> RegisterDate, Comment, RecommendCount, NotRecommendCount;
  FIELDS(Lineup, RegisterDate, Comment, RecommendCount, NotRecommendCount)

 private:
  BookOwnReviews::MyCommentLineupData data;
};

namespace book {

// Removes the rows with unknown heroes, and logs a warning if there were any.
template <class Record>
void keepKnownHeroes(std::vector<Record>& rows) {
  if (std::erase_if(rows, [](const Record& row) { return !isHero(row.hero_id); }) > 0)
    engine::logWarning("the book leaves out rows of unknown heroes");
}

// Fills `line_up_id`, and removes the rows with unknown line-ups.
template <class Record>
void keepKnownLineups(std::vector<Record>& rows) {
  for (Record& row : rows) row.line_up_id = splitPlaces(row.line_up);
  if (std::erase_if(rows, [](const Record& row) { return !isLineup(row.line_up_id); }) > 0)
    engine::logWarning("the book leaves out rows of unknown line-ups");
}

}  // namespace book
