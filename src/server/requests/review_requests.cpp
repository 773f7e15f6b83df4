// Requests of the hero book: reviews, and statistics of heroes and line-ups.
#include "community/book/review_requests.h"
#include "core/base/id_list.h"
#include "engine/base/utf16.h"
#include "rules/errors.h"
#include "rules/levels.h"
#include "rules/text_lengths.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/community/community_requests.h"
#include "server/community/rival_reviews.h"
#include "server/community/statistics.h"
#include "server/game_server.h"
#include "server/letters.h"

using namespace engine;
using Call = GameServer::Call;
using Votes = BookReviews;
using Ids = std::vector<int>;

namespace {

constexpr int reviewsOfAPage = 10;
constexpr std::chrono::days pauseBetweenReviews(1);

lineup::Kind kindIn(const Call& call) {
  const int kind = call.number("kind");
  require(kind >= 0 && kind < lineup::MAX, Error::BadRequest);
  return lineup::Kind(kind);
}

// ---- Reading reviews

std::string wordsOf(const Call& call, const Review& review) {
  return review.translations.empty() ? review.msg : inLanguageOf(call.account(), review.translations);
}

// Copies the review into a reply's record, as far as the record has the fields.
template <class Record>
void tell(const Call& call, const Review& review, Record& to) {
  to.seq = review.seq;
  to.nickname = review.writer;
  to.msg = wordsOf(call, review);
  to.wrtime = serverTime(review.written);
  to.like = review.count(Votes::For);
  to.unlike = review.count(Votes::Against);
  if constexpr (requires { to.hero_info.id; }) to.hero_info = review.heroes.at(0);
  if constexpr (requires { to.hero_id; }) to.hero_id = review.heroes.at(0).id;
  if constexpr (requires { to.formation; }) {
    to.hero_info = review.heroes;
    to.formation = review.formation;
    to.chain_attack = review.chain_attack;
  }
  if constexpr (requires { to.line_up; }) {
    to.line_up_id = review.subject();
    to.line_up = joinIds(to.line_up_id);
    to.vote = int(review.votes.size());
  }
  if constexpr (requires { to.recommend; }) {
    const Account* const writer = call.game.findPlayer(review.writer);
    to.recommend = review.voteOf(call.nickname());
    to.clan_name = call.game.clans->nameOf(review.writer);
    to.banner = writer ? writer->banner : 0;
  }
}

template <class Record>
void tellPage(const Call& call, const std::vector<Review>& reviews, std::vector<Record>& list) {
  for (std::size_t i = 0; i < reviews.size(); ++i)
    if (int(i) / reviewsOfAPage + 1 == call.number("page")) tell(call, reviews[i], list.emplace_back());
}

void sortByVotes(std::vector<Review>& reviews, Review::Vote vote) {
  std::ranges::stable_sort(reviews, std::greater(), [vote](const Review& review) { return review.count(vote); });
}

// ---- Writing reviews

Review reviewOf(const Call& call, const Ids& heroes) {
  Account& writer = call.account();
  Review review;
  review.writer = writer.nickname;
  review.msg = call.text("msg");
  review.written = Date::utcNow();
  const std::size_t length = utf16Length(review.msg);
  require(length >= text_length::shortestReview && length <= text_length::longestReview, Error::BadRequest);
  for (const int id : heroes) {
    const HeroInfo& hero = writer.hero(id);
    require(level::isHighest(hero.r, hero.t), Error::NotReached);
    review.heroes.push_back({id, hero.r, hero.t, hero.i, hero.m0, hero.m1, hero.m2, hero.m3, hero.m4});
  }
  Date& last = writer.lastReviews[review.isOfLineup()];
  if (review.written < last + pauseBetweenReviews)
    throw Refusal{Error::OneReviewADay, toJson(WriteTime{last.toUnix()})};
  last = review.written;
  return review;
}

// The requests about reviews of heroes, and the same ones about reviews of line-ups.
struct OfHeroes {
  static constexpr bool isLineup = false;
  static Ids subjectIn(const Call& call) { return {call.number("hero_id")}; }
  using List = AnalyticsHeroReviewList;
  using MyList = AnalyticsHeroReviewMyList;
  using Info = AnalyticsHeroReviewInfo;
  using Top = AnalyticsHeroTopRecommend;
  using Delete = AnalyticsHeroReviewDelete;
  using Recommend = AnalyticsHeroReviewRecommend;
};
struct OfLineups {
  static constexpr bool isLineup = true;
  static Ids subjectIn(const Call& call) { return splitIds(call.text("lineup")).value_or(Ids()); }
  using List = AnalyticsHeroLineUpReviewList;
  using MyList = AnalyticsHeroLineUpReviewMyList;
  using Info = AnalyticsHeroLineUpReviewInfo;
  using Top = AnalyticsHeroLineUpTopRecommend;
  using Delete = AnalyticsHeroLineUpReviewDelete;
  using Recommend = AnalyticsHeroLineUpReviewRecommend;
};

template <class Of>
void registerReadingRequests(GameServer& game, const std::shared_ptr<Reviews>& reviews) {
  game.answer<typename Of::List>([reviews](const Call& call, auto& reply) {
    std::vector<Review> all = reviews->about(Of::subjectIn(call));
    if (Votes::CommentSort(call.number("sort")) == Votes::CommentSort::Recommend) sortByVotes(all, Votes::For);
    if (const auto mine = std::ranges::find(all, call.nickname(), &Review::writer); mine != all.end()) {
      if (call.number("page") == 1) tell(call, *mine, reply.mine.emplace());
      all.erase(mine);
    }
    tellPage(call, all, reply.list);
  });
  game.answer<typename Of::MyList>([reviews](const Call& call, auto& reply) {
    std::vector<Review> all = reviews->by(call.nickname());
    std::erase_if(all, [](const Review& review) { return review.isOfLineup() != Of::isLineup; });
    const auto sort = BookOwnReviews::SortKind(call.number("sort"));
    if (sort == BookOwnReviews::SortKind::Recommend) sortByVotes(all, Votes::For);
    if (sort == BookOwnReviews::SortKind::NotRecommend) sortByVotes(all, Votes::Against);
    if (call.number("page") != 1) return;  // the client asks for no other page
    for (const Review& review : all) tell(call, review, reply.list.emplace_back());
  });
  game.answer<typename Of::Info>([reviews](const Call& call, auto& reply) {
    const Review review = reviews->numbered(call.number("seq"));
    require(review.isOfLineup() == Of::isLineup, Error::NotFound);
    tell(call, review, reply);
  });
  game.answer<typename Of::Top>([reviews](const Call& call, auto& reply) {
    std::vector<Review> all = reviews->about(Of::subjectIn(call));
    if (all.empty()) return;
    sortByVotes(all, Votes::For);
    reply.nickname = all.front().writer;
    reply.msg = wordsOf(call, all.front());
  });
}

template <class Of>
void registerVoteRequests(GameServer& game, const std::shared_ptr<Reviews>& reviews) {
  game.answer<typename Of::Delete>([reviews](const Call& call, auto&) {
    const Review review = reviews->numbered(call.number("seq"));
    require(review.writer == call.nickname(), Error::BadRequest);
    reviews->erase(review);
    // Allows another review on the same day in place of the deleted one.
    if (Date::utcNow() < review.written + pauseBetweenReviews) call.account().lastReviews[Of::isLineup] = {};
  });
  game.answer<typename Of::Recommend>([reviews](const Call& call, auto&) {
    Review review = reviews->numbered(call.number("seq"));
    const std::string& voter = call.nickname();
    const auto vote = Review::Vote(call.number("recommend"));
    require(voter != review.writer && vote >= Votes::NoVote && vote <= Votes::Against, Error::BadRequest);
    if (vote == Votes::NoVote)
      review.votes.erase(voter);
    else
      review.votes[voter] = vote;
    reviews->save(review);
  });
}

StatisticsQuery queryIn(const Call& call) {
  return {kindIn(call), call.number("v1"), call.number("v2"), BookStatistics::SortKind(call.number("sort"))};
}

}  // namespace

void registerReviewRequests(GameServer& game) {
  const auto reviews = std::make_shared<Reviews>(game.database, makeRivalReviews(game.rivals, game.tables));
  game.beforeErasing.push_back([reviews](const std::string& nickname) { reviews->forget(nickname); });

  registerReadingRequests<OfHeroes>(game, reviews);
  registerReadingRequests<OfLineups>(game, reviews);
  registerVoteRequests<OfHeroes>(game, reviews);
  registerVoteRequests<OfLineups>(game, reviews);
  game.answer<AnalyticsHeroReview>([reviews](const Call& call, AnalyticsHeroReview& reply) {
    reply.seq = reviews->add(reviewOf(call, OfHeroes::subjectIn(call)));
  });
  game.answer<AnalyticsHeroLineUpReview>([reviews](const Call& call, AnalyticsHeroLineUpReview& reply) {
    const lineup::Kind kind = kindIn(call);
    Review review = reviewOf(call, call.account().lineup(kind));
    review.formation = call.account().l_formation.at(kind);
    review.chain_attack = call.account().l_chain_attack.at(kind);
    reply.seq = reviews->add(review);
  });
  game.answer<AnalyticsHeroRankList>(
      [reviews](const Call& call, auto& reply) { reply.list = rankHeroes(call.game, *reviews, queryIn(call)); });
  game.answer<AnalyticsHeroLineUpRankList>(
      [reviews](const Call& call, auto& reply) { reply.list = rankLineups(call.game, *reviews, queryIn(call)); });
}
