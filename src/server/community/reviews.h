// Reviews of heroes and line-ups, with the votes for and against them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "community/book/book_records.h"
#include "engine/base/date.h"
#include "server/store.h"

struct Review {
  using Vote = BookReviews::Vote;

  int seq = 0;
  std::string writer, msg;
  engine::Date written;
  std::vector<BookReviews::CommentHeroInfo> heroes;  // one hero or a line-up, as they were when the review was written
  int formation = 0;
  std::string chain_attack;
  std::map<std::string, Vote> votes;      // by nickname
  std::vector<std::string> translations;  // the text by language, for reviews by rivals, which have no `msg`
  int rivalsFor = 0, rivalsAgainst = 0;   // votes by rivals
  FIELDS(seq, writer, msg, written, heroes, formation, chain_attack, votes, translations, rivalsFor, rivalsAgainst)

  bool isOfLineup() const { return heroes.size() > 1; }
  std::vector<int> subject() const;  // the heroes' ids, the lowest first
  int count(Vote vote) const;
  Vote voteOf(const std::string& nickname) const;
};

class Reviews {
 public:
  // Numbers the reviews of rivals. These are only stored once a player has voted on them.
  Reviews(Database& database, std::vector<Review> ofRivals);

  // These return the reviews about these heroes, or by this writer, the newest first.
  std::vector<Review> about(std::vector<int> heroes) const;
  std::vector<Review> by(const std::string& writer) const;
  std::map<std::vector<int>, int> votesBySubject() const;  // votes for the reviews, by subject
  Review numbered(int seq) const;                          // refuses if there is none

  // Stores a review in place of the writer's earlier one about the same subject. Returns its number, which no review
  // has had before.
  int add(Review review);
  void save(const Review& review) { store_.save(std::to_string(review.seq), review); }
  void erase(const Review& review) { store_.erase(std::to_string(review.seq)); }
  void forget(const std::string& nickname);  // erases the player's reviews and votes

 private:
  std::vector<Review> where(const std::function<bool(const Review&)>& fits) const;

  Store<Review> store_;
  Store<int> counters_;
  std::vector<Review> ofRivals_;
};
