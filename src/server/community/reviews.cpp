/*
 * Answers queries about reviews from two sources, the store and a list of rivals' reviews in
 * memory. Each query goes through where(), which returns copies, so a changed review lasts only
 * once save() has stored it. A rival's review that has been stored hides its counterpart in
 * memory.
 */
#include "server/community/reviews.h"

#include <algorithm>

#include "rules/errors.h"
#include "server/dice.h"
#include "server/refusal.h"

namespace {

constexpr int firstOfRivals = 100'000'000;  // above the numbers of players' reviews
constexpr const char* lastNumber = "last";

// Adds votes by rivals to a player's review, more and more over time, so that a single player gets some response.
void letRivalsVote(Review& review) {
  const auto hours = int(engine::toSeconds(engine::Date::utcNow() - review.written) / 3600);
  // Dice that start from the review's number give the same two limits on each reading, so the
  // votes grow steadily and do not jump. After 30 hours there are 10 votes for and 1 against,
  // unless the limits are lower.
  Dice dice{std::uint64_t(review.seq)};
  review.rivalsFor = std::clamp(hours / 3, 0, dice.between(5, 30));
  review.rivalsAgainst = std::clamp(hours / 20, 0, dice.between(0, 5));
}

}  // namespace

// Sorting makes line-ups of the same heroes equal, whatever their order.
std::vector<int> Review::subject() const {
  std::vector<int> ids;
  for (const auto& hero : heroes) ids.push_back(hero.id);
  std::ranges::sort(ids);
  return ids;
}

int Review::count(Vote vote) const {
  const int ofRivals = vote == BookReviews::For ? rivalsFor : rivalsAgainst;
  return ofRivals + int(std::ranges::count_if(votes, [vote](const auto& cast) { return cast.second == vote; }));
}

Review::Vote Review::voteOf(const std::string& nickname) const {
  const auto cast = votes.find(nickname);
  return cast == votes.end() ? BookReviews::NoVote : cast->second;
}

Reviews::Reviews(Database& database, std::vector<Review> ofRivals)
    : store_(database, "reviews"), counters_(database, "review_numbers"), ofRivals_(std::move(ofRivals)) {
  // Numbers follow the order of the list. A stored copy therefore matches its rival's review only
  // as long as the list is built in the same order.
  for (int seq = firstOfRivals; Review & review : ofRivals_) review.seq = seq++;
}

std::vector<Review> Reviews::where(const std::function<bool(const Review&)>& fits) const {
  std::vector<Review> found;
  for (const auto& [key, review] : store_.all())
    if (fits(review)) found.push_back(review);
  for (Review& review : found)
    if (review.seq < firstOfRivals) letRivalsVote(review);
  // The test of the store keeps a review from appearing twice. It also applies if the stored copy
  // itself does not fit.
  for (const Review& review : ofRivals_)
    if (fits(review) && !store_.find(std::to_string(review.seq))) found.push_back(review);
  std::ranges::sort(found, std::greater(), [](const Review& review) { return std::pair(review.written, review.seq); });
  return found;
}

std::vector<Review> Reviews::about(std::vector<int> heroes) const {
  std::ranges::sort(heroes);
  return where([&](const Review& review) { return review.subject() == heroes; });
}

std::vector<Review> Reviews::by(const std::string& writer) const {
  return where([&](const Review& review) { return review.writer == writer; });
}

std::map<std::vector<int>, int> Reviews::votesBySubject() const {
  std::map<std::vector<int>, int> votes;
  for (const Review& review : where([](const Review&) { return true; }))
    votes[review.subject()] += review.count(BookReviews::For);
  return votes;
}

Review Reviews::numbered(int seq) const {
  const std::vector<Review> found = where([seq](const Review& review) { return review.seq == seq; });
  require(!found.empty(), Error::NotFound);
  return found.front();
}

int Reviews::add(Review review) {
  const int* const last = counters_.find(lastNumber);
  review.seq = last ? *last + 1 : 1;
  // The counter is kept apart from the reviews, so erasing the newest one does not free its
  // number.
  counters_.save(lastNumber, review.seq);
  // Must be read before save(), or the new review would be among the earlier ones and be erased
  // with them.
  const std::vector<Review> earlier = about(review.subject());
  save(review);
  for (const Review& old : earlier)
    if (old.writer == review.writer) erase(old);
  return review.seq;
}

void Reviews::forget(const std::string& nickname) {
  for (const Review& review : by(nickname)) erase(review);
  // The loop runs over copies, so saving to the store does not disturb it.
  for (Review& review : where([&](const Review& other) { return other.votes.contains(nickname); })) {
    review.votes.erase(nickname);
    save(review);
  }
}
