// The reviews of one hero or of a line-up, and the build from the selected review. Here the player votes, writes,
// deletes, and scans a build, which the hero screen can copy.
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

  // Sent when another build is shown.
  static inline engine::Event<const HeroInfo&> OnChangeHeroInfo;
  // The second parameter is the formation.
  static inline engine::Event<const std::vector<HeroInfo>&, int> OnChangeLineupInfo;

  void SetData(int heroId) { SetData(std::vector{heroId}); }
  void SetData(const std::vector<int>& heroIds);
  void SetDataForLineup(int index);  // index: slot of the hero whose build is shown
  void setShown(bool shown);         // also called when a request for a page of reviews is answered

  void OnClickRecommendRegister() { chooseSort(CommentSort::Recommend); }
  void OnClickNewRegister() { chooseSort(CommentSort::New); }
  void OnClickMod(int slot);
  void OnClickItem();
  void CloseToolTip() { ToolTip->setActive(false); }
  void OnClickCommentRegister();
  void OnClickScan();
  void OnClickScanInfo();
  void OnClickHeroInfo();  // returns from the scanned review to the list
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
  // Returns nullptr, and logs it, if the review is damaged or about other heroes than the page's.
  template <class Review>
  Comment commentOf(const Review& review) const;
  bool fitsPage(const BookHeroInfoComment::CommnetData& comment) const;

  // ---- List
  void chooseSort(CommentSort choice);
  void load(CommentSort choice);
  void reqCommentList();
  template <class Reply>
  void pageCame(const Reply& reply);
  void add(const std::vector<Comment>& comments);
  void fillList();
  void ScrollChangeEvent(engine::Vec2 position);
  void showScanned(bool scanned);

  // ---- Build
  void OnClickComment(const Comment& comment);
  void showBuilds(const Comment& comment);  // nullptr: shows the heroes' basic builds
  void showToolTip(int slot, const std::string& name, const std::string& text);

  void onClickUp(const Comment& comment) { vote(comment, For); }
  void onClickDown(const Comment& comment) { vote(comment, Against); }
  void vote(const Comment& comment, Vote control);
  void OnClickDeleteComment(const Comment& comment);

  engine::Sequence coScan();
  void scanCame(const Comment& comment);

  std::vector<int> pageHeroes;         // one id, or five in ascending order
  std::optional<HeroReview> myReview;  // what the player could review; nullopt if the player lacks this hero or line-up
  std::vector<Comment> commentDataList;
  Comment beforeCommentData;  // the selected review
  std::vector<HeroInfo> heroinfos;
  engine::SharedRef<HeroData> SelectedHeroData;
  int slotInToolTip = 0;  // a mod's slot, or HeroSlots::itemSlot

  CommentSort sort = CommentSort::Recommend;
  int page = 0;            // the last page that was received
  bool pageMax = false;    // no further pages exist
  bool hasFailed = false;  // the last request for a page failed
};
