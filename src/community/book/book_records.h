// Records in the hero book's requests and replies. The book's panels derive from these structs.
#pragma once

#include <string>
#include <vector>

#include "engine/base/fields.h"

// Statistics about heroes and line-ups. Rates are whole percentages.
struct BookStatistics {
  // Kind of battle; also the index of the book's tabs, where Friendly stands for the list of heroes and MyComment for
  // the player's own reviews.
  enum class Kind {
    Friendly = 0,
    World = 1,
    League = 2,
    Defence = 3,
    Summon = 4,
    Conquest = 5,
    Competition = 6,
    MyComment = 7
  };
  enum class Category { None = -1, Hero = 0, Lineup = 1 };
  enum class SortKind { None = -1, Vote = 0, UseRate = 1, WinRate = 2, GiveDamage = 3, GetDamage = 4 };

  struct AnalyticsHeroData {
    int seq = 0, rank = 0, hero_id = 0, vote = 0, use_rate = 0, win_rate = 0, give_damage = 0, get_damage = 0;
    FIELDS(seq, rank, hero_id, vote, use_rate, win_rate, give_damage, get_damage)
  };
  struct AnalyticsLineupData {
    int seq = 0, rank = 0;
    std::string line_up;
    std::vector<int> line_up_id;
    int vote = 0, use_rate = 0, win_rate = 0;
    std::string chain_attack;
    int chain1 = 0, chain2 = 0, chain3 = 0;
    FIELDS(seq, rank, line_up, line_up_id, vote, use_rate, win_rate, chain_attack, chain1, chain2, chain3)
  };
};

// Reviews of one hero or line-up.
struct BookReviews {
  enum class CommentSort { Recommend = 0, New = 1 };
  enum Vote : int { NoVote = 0, For = 1, Against = 2 };

  // The build of the author's hero when the review was written.
  struct CommentHeroInfo {
    int id = 0;
    int r = 0, t = 0, i = 0;                     // rank, tech, item
    int m0 = 0, m1 = 0, m2 = 0, m3 = 0, m4 = 0;  // mods
    FIELDS(id, r, t, i, m0, m1, m2, m3, m4)
  };
  struct ReviewInfo {
    int seq = 0;
    std::string nickname, msg;
    int like = 0, unlike = 0;
    std::string wrtime;
    Vote recommend = NoVote;  // the player's own vote
    std::string clan_name;
    int banner = 0;
    CommentHeroInfo hero_info;
    FIELDS(seq, nickname, msg, like, unlike, wrtime, recommend, clan_name, banner, hero_info)
  };
  struct ReviewLineupInfo {
    int seq = 0;
    std::string nickname, msg;
    int formation = 0;
    std::string chain_attack;
    int like = 0, unlike = 0;
    std::string wrtime;
    Vote recommend = NoVote;
    std::string clan_name;
    int banner = 0;
    std::vector<CommentHeroInfo> hero_info;
    FIELDS(seq, nickname, msg, formation, chain_attack, like, unlike, wrtime, recommend, clan_name, banner, hero_info)
  };
};

// The player's own reviews.
struct BookOwnReviews {
  enum class SortKind { None = -1, Date = 0, Recommend = 1, NotRecommend = 2 };

  struct MyCommentHeroData {
    int seq = 0;
    std::string wrtime;
    int hero_id = 0;
    std::string msg;
    int like = 0, unlike = 0;
    std::string nickname;
    BookReviews::CommentHeroInfo hero_info;
    FIELDS(seq, wrtime, hero_id, msg, like, unlike, nickname, hero_info)
  };
  struct MyCommentLineupData {
    int seq = 0;
    std::string wrtime, line_up;
    std::vector<int> line_up_id;
    int vote = 0;
    std::string msg;
    int like = 0, unlike = 0;
    std::string nickname;
    FIELDS(seq, wrtime, line_up, line_up_id, vote, msg, like, unlike, nickname)
  };
};
