#include "server/reviews.h"

#include <algorithm>

#include "server/refusal.h"

std::vector<int> Review::subject() const {
  std::vector<int> ids;
  for (const auto& hero : heroes) ids.push_back(hero.id);
  std::ranges::sort(ids);
  return ids;
}

int Review::count(Vote vote) const {
  return int(std::ranges::count_if(votes, [vote](const auto& cast) { return cast.second == vote; }));
}

Review::Vote Review::voteOf(const std::string& nickname) const {
  const auto cast = votes.find(nickname);
  return cast == votes.end() ? BookHeroCommentPanel::NoVote : cast->second;
}

std::vector<Review> Reviews::where(const std::function<bool(const Review&)>& fits) const {
  std::vector<Review> found;
  for (const auto& [key, review] : store_.all())
    if (fits(review)) found.push_back(review);
  std::ranges::sort(found, std::greater(), &Review::seq);
  return found;
}

std::vector<Review> Reviews::about(std::vector<int> heroes) const {
  std::ranges::sort(heroes);
  return where([&](const Review& review) { return review.subject() == heroes; });
}

std::vector<Review> Reviews::by(const std::string& writer) const {
  return where([&](const Review& review) { return review.writer == writer; });
}

Review Reviews::numbered(int seq) const {
  const Review* const review = store_.find(std::to_string(seq));
  require(review, Error::NotFound);
  return *review;
}

int Reviews::add(Review review) {
  for (const auto& [key, other] : store_.all()) review.seq = std::max(review.seq, other.seq);
  ++review.seq;
  const std::vector<Review> earlier = about(review.subject());
  save(review);
  for (const Review& old : earlier)
    if (old.writer == review.writer) erase(old);
  return review.seq;
}

void Reviews::forget(const std::string& nickname) {
  for (const Review& review : by(nickname)) erase(review);
  for (Review& review : where([&](const Review& other) { return other.votes.contains(nickname); })) {
    review.votes.erase(nickname);
    save(review);
  }
}
