// A row in the list of reviews: author, two lines of text, and votes.
#pragma once

#include <string>
#include <vector>

#include "community/book/book_records.h"
#include "core/base/game_object.h"
#include "data/player/hero_info.h"
#include "engine/base/date.h"
#include "engine/base/event.h"

class BookHeroInfoComment : public engine::Component {
  COMPONENT(BookHeroInfoComment, engine::Component)

  struct CommnetData {
    bool is_selected = false, is_lineup = false;
    int seq = 0;
    std::string nickname;
    engine::Date wrtime;
    int like = 0, unlike = 0;
    std::string msg;
    BookReviews::Vote recommend = BookReviews::NoVote;  // the player's own vote
    bool line_check_complete = false;
    std::string line_over_text;  // the two lines; empty if the whole text fits
    std::string clan_name;
    int banner = 0;
    std::vector<HeroInfo> builds;  // one, or five by slot of the author's line-up
    int formation = 0;

    bool isMine() const;
  };
  using Data = engine::SharedRef<CommnetData>;
  static inline engine::Event<const Data&> OnClickUpAction, OnClickDownAction, OnClickCommentAction,
      OnClickDeleteAction;

  // `ofScan`: a scanned review can only be read.
  void SetData(const Data& data, bool ofScan = false);
  void UpdateData();

  void OnClickUp() { raise(OnClickUpAction); }
  void OnClickDown() { raise(OnClickDownAction); }
  void OnClickComment() { raise(OnClickCommentAction); }
  void OnClickDelete() { raise(OnClickDeleteAction); }
  void OnClickDetailButton();
  OPERATIONS(OnClickUp, OnClickDown, OnClickComment, OnClickDelete, OnClickDetailButton)

  engine::Ref<engine::Text> Nickname, WriteDate, UpCount, DownCount, Comment;
  engine::Ref<engine::Graphic> CommentBox;
  GameObject RecommendUp, RecommendDown, DeleteButton, DetailButton;
  FIELDS(Nickname, (WriteDate, "Date"), UpCount, DownCount, Comment, CommentBox, RecommendUp, RecommendDown,
         DeleteButton, DetailButton)

 private:
  void raise(engine::Event<const Data&>& action) const;

  Data commentData;
  bool isScanInfo = false;
};
