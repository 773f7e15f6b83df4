// The reviews of one hero or of a line-up, and the build of the selected one. The player votes, writes and deletes
// here, and scans a build for the hero screen to copy.
#pragma once

#include <optional>
#include <vector>

#include "community/book/book_hero_info_comment.h"
#include "engine/base/ref.h"
#include "heroes/hero/hero_review.h"

class BookHeroFacts;
class HeroData;
class HeroSlots;

class BookHeroCommentPanel : public engine::Component, public BookReviews {
  COMPONENT(BookHeroCommentPanel, engine::Component)
  using Comment = BookHeroInfoComment::Data;

  // The build that is shown now.
  static inline engine::Event<const HeroInfo&> OnChangeHeroInfo;
  static inline engine::Event<const std::vector<HeroInfo>&, int> OnChangeLineupInfo;  // and its formation

  void SetData(int heroId) { SetData(std::vector{heroId}); }
  void SetData(const std::vector<int>& heroIds);
  void SetDataForLineup(int index);  // which of the five
  void setShown(bool shown);         // every reply with a list shows it

  void OnClickRecommendRegister() { chooseSort(CommentSort::Recommend); }
  void OnClickNewRegister() { chooseSort(CommentSort::New); }
  void OnClickMod(int slot);
  void OnClickItem();
  void CloseToolTip() { ToolTip->setActive(false); }
  void OnClickCommentRegister();
  void OnClickScan();
  void OnClickScanInfo();
  void OnClickHeroInfo();  // from the scanned review back to the list
  OPERATIONS(OnClickRecommendRegister, OnClickNewRegister, OnClickMod, OnClickItem, CloseToolTip,
             OnClickCommentRegister, OnClickScan, OnClickScanInfo, OnClickHeroInfo)

  engine::Ref<BookHeroFacts> Facts;
  engine::Ref<HeroSlots> Slots;
  engine::Ref<engine::Text> ModNickname, ToolTipText, UserCommentRecommendRegister, UserCommentNewRegister;
  engine::Ref<engine::List> UserCommentScrollView;
  engine::Ref<BookHeroInfoComment> scanComment;
  GameObject ToolTip, NotEnoughData, CommentRegisterButton, HeroScanButton, ScanInfoButton, HeroInfoButton;
  GameObject CommentInfoPanel, ScanCommentPanel, ScanMask, ScanCondition;
  FIELDS(Facts, Slots, ModNickname, ToolTipText, UserCommentRecommendRegister, UserCommentNewRegister,
         UserCommentScrollView, scanComment, ToolTip, NotEnoughData, CommentRegisterButton, HeroScanButton,
         ScanInfoButton, HeroInfoButton, CommentInfoPanel, ScanCommentPanel, ScanMask, ScanCondition)

  void onCreated() override;
  void onDisabled() override { ScanMask->setActive(false); }

 private:
  bool isLineup() const { return pageHeroes.size() > 1; }
  // None, and a line in the log, when it is broken or of other heroes than the page's.
  template <class Review>
  Comment commentOf(const Review& review) const;
  bool fitsPage(const BookHeroInfoComment::CommnetData& comment) const;

  // The list.
  void chooseSort(CommentSort choice);
  void load(CommentSort choice);
  void reqCommentList();
  template <class Reply>
  void pageCame(const Reply& reply);
  void add(const std::vector<Comment>& comments);
  void fillList();
  void ScrollChangeEvent(engine::Vec2 position);
  void showScanned(bool scanned);

  // The build.
  void OnClickComment(const Comment& comment);
  void showBuilds(const Comment& comment);  // none: the heroes as they come
  void showToolTip(const std::string& name, const std::string& text);

  void onClickUp(const Comment& comment) { vote(comment, For); }
  void onClickDown(const Comment& comment) { vote(comment, Against); }
  void vote(const Comment& comment, Vote control);
  void OnClickDeleteComment(const Comment& comment);
  void strike(int seq);

  engine::Sequence coScan();
  void scanCame(const Comment& comment);

  std::vector<int> pageHeroes;         // one, or five with the lowest id first
  std::optional<HeroReview> myReview;  // what the player could write of
  std::vector<Comment> commentDataList;
  Comment beforeCommentData;  // the selected one
  std::vector<HeroInfo> heroinfos;
  engine::SharedRef<HeroData> SelectedHeroData;

  CommentSort sort = CommentSort::Recommend;
  int page = 0;            // the last that came
  bool pageMax = false;    // there are no more
  bool hasFailed = false;  // the last that was asked for
};
