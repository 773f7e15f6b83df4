// Requests for the hero book's statistics and reviews. Most exist twice, for one hero and for a line-up of five. They
// don't change the player's data: the callers show the replies. Pages are counted from 1.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "community/book/book_records.h"
#include "data/player/lineup_manager.h"
#include "net/server_request.h"

// ---- Statistics. `v1` and `v2` narrow down a kind of battle: to a stage and its challenge, a range of rounds, a boss
// and its grade, or a grade alone.

template <class Self, class Row>
struct RankListRequest : ReadRequest<Self> {
  std::vector<Row> list;
  FIELDS_WITH(HttpHandler, list)

  static void Request(BookStatistics::SortKind sort, int v1, int v2, BookStatistics::Kind kind,
                      const HttpAgent::Callback<Self>& callback) {
    ServerRequest<Self>::Post({{"sort", int(sort)}, {"v1", v1}, {"v2", v2}, {"kind", int(kind)}}, callback);
  }
};
struct AnalyticsHeroRankList : RankListRequest<AnalyticsHeroRankList, BookStatistics::AnalyticsHeroData> {};
struct AnalyticsHeroLineUpRankList : RankListRequest<AnalyticsHeroLineUpRankList, BookStatistics::AnalyticsLineupData> {
};

// ---- Reading reviews

struct AnalyticsHeroReviewList : ReadRequest<AnalyticsHeroReviewList> {
  std::vector<BookReviews::ReviewInfo> list;
  std::optional<BookReviews::ReviewInfo> mine;
  FIELDS_WITH(HttpHandler, list, mine)

  static void Request(int page, BookReviews::CommentSort sort, int hero_id, const Callback& callback) {
    Post({{"page", page}, {"sort", int(sort)}, {"hero_id", hero_id}}, callback);
  }
};

struct AnalyticsHeroLineUpReviewList : ReadRequest<AnalyticsHeroLineUpReviewList> {
  std::vector<BookReviews::ReviewLineupInfo> list;
  std::optional<BookReviews::ReviewLineupInfo> mine;
  FIELDS_WITH(HttpHandler, list, mine)

  // `lineup`: comma-separated ids of the heroes in ascending order.
  static void Request(int page, BookReviews::CommentSort sort, const std::string& lineup, const Callback& callback) {
    Post({{"page", page}, {"sort", int(sort)}, {"lineup", lineup}}, callback);
  }
};

// Lists the player's own reviews.
template <class Self, class Row>
struct MyListRequest : ReadRequest<Self> {
  std::vector<Row> list;
  FIELDS_WITH(HttpHandler, list)

  static void Request(BookOwnReviews::SortKind sort, int page, const HttpAgent::Callback<Self>& callback) {
    ServerRequest<Self>::Post({{"sort", int(sort)}, {"page", page}}, callback);
  }
};
struct AnalyticsHeroReviewMyList : MyListRequest<AnalyticsHeroReviewMyList, BookOwnReviews::MyCommentHeroData> {};
struct AnalyticsHeroLineUpReviewMyList
    : MyListRequest<AnalyticsHeroLineUpReviewMyList, BookOwnReviews::MyCommentLineupData> {};

// Base of the requests about a single review.
template <class Self>
struct ReviewRequest : ServerRequest<Self> {
  static void Request(int number, const HttpAgent::Callback<Self>& callback) {
    ServerRequest<Self>::Post({{"seq", number}}, callback);
  }
};

struct AnalyticsHeroReviewInfo : ReviewRequest<AnalyticsHeroReviewInfo> {
  int seq = 0;
  std::string nickname, msg;
  int like = 0, unlike = 0;
  std::string wrtime;
  BookReviews::CommentHeroInfo hero_info;
  FIELDS_WITH(HttpHandler, seq, nickname, msg, like, unlike, wrtime, hero_info)
};

struct AnalyticsHeroLineUpReviewInfo : ReviewRequest<AnalyticsHeroLineUpReviewInfo> {
  int seq = 0;
  std::string nickname, msg;
  int formation = 0;
  std::string chain_attack;
  int like = 0, unlike = 0;
  std::string wrtime;
  std::vector<BookReviews::CommentHeroInfo> hero_info;
  FIELDS_WITH(HttpHandler, seq, nickname, msg, formation, chain_attack, like, unlike, wrtime, hero_info)
};

// Gets the review with the most votes in its favour.
struct AnalyticsHeroTopRecommend : ReadRequest<AnalyticsHeroTopRecommend> {
  std::string nickname, msg;
  FIELDS_WITH(HttpHandler, nickname, msg)

  static void Request(int hero_id, const Callback& callback) { Post({{"hero_id", hero_id}}, callback); }
};

struct AnalyticsHeroLineUpTopRecommend : ReadRequest<AnalyticsHeroLineUpTopRecommend> {
  std::string nickname, msg;
  FIELDS_WITH(HttpHandler, nickname, msg)

  // `lineup`: comma-separated ids of the heroes by slot.
  static void Request(const std::string& lineup, const Callback& callback) { Post({{"lineup", lineup}}, callback); }
};

// ---- Writing. Within 24 hours a player can write one review of a hero and one of a line-up. If another one is refused
// for that reason, `D` holds the time of the last one, and the player is told how long to wait.

struct WriteTime {
  std::optional<double> wrtime;  // Unix seconds
  FIELDS(wrtime)
};
void WarnOfRefusedReview(const HttpHandler& reply);

struct AnalyticsHeroReview : ServerRequest<AnalyticsHeroReview> {
  int seq = 0;
  FIELDS_WITH(HttpHandler, seq)

  static void Request(const std::string& msg, int hero_id, const Callback& callback) {
    Post({{"msg", msg}, {"hero_id", hero_id}}, callback);
  }
  void Failed() override { WarnOfRefusedReview(*this); }
};

struct AnalyticsHeroLineUpReview : ServerRequest<AnalyticsHeroLineUpReview> {
  int seq = 0;
  FIELDS_WITH(HttpHandler, seq)

  // `kind`: the player's line-up that the review is about.
  static void Request(const std::string& msg, LineupManager::KIND kind, const Callback& callback) {
    Post({{"msg", msg}, {"kind", int(kind)}}, callback);
  }
  void Failed() override { WarnOfRefusedReview(*this); }
};

struct AnalyticsHeroReviewDelete : ReviewRequest<AnalyticsHeroReviewDelete> {};
struct AnalyticsHeroLineUpReviewDelete : ReviewRequest<AnalyticsHeroLineUpReviewDelete> {};

// ---- Voting on other players' reviews

template <class Self>
struct RecommendRequest : ServerRequest<Self> {
  static void Request(int seq, BookReviews::Vote recommend, const HttpAgent::Callback<Self>& callback) {
    ServerRequest<Self>::Post({{"seq", seq}, {"recommend", int(recommend)}}, callback);
  }
};
struct AnalyticsHeroReviewRecommend : RecommendRequest<AnalyticsHeroReviewRecommend> {};
struct AnalyticsHeroLineUpReviewRecommend : RecommendRequest<AnalyticsHeroLineUpReviewRecommend> {};
