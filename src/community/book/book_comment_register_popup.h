// Popup to write a review. It shows the review with the most votes and offers ready-made phrases; its caller checks the
// text and sends it. If the server hasn't accepted a submitted text, the popup shows it again when it next opens for
// the same heroes.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "community/book/review_macro_script.h"
#include "core/base/game_object.h"

class BookCommentRegisterPopup : public engine::Component {
  COMPONENT(BookCommentRegisterPopup, engine::Component)
  using Written = std::function<void(const std::string& text)>;

  static void SHOW(int hero_id, Written written);
  static void SHOW(const std::vector<int>& hero_ids, Written written);
  static void TAKEN();  // clears the stored text, as the server has accepted it

  void OnClickGoodPrev() { good.step(-1); }
  void OnClickGoodNext() { good.step(1); }
  void OnClickGoodDesc();
  void OnClickBadPrev() { bad.step(-1); }
  void OnClickBadNext() { bad.step(1); }
  void OnClickBadDesc();
  void OnclickCommentDetail();
  void OnClickYes();
  OPERATIONS(OnClickGoodPrev, OnClickGoodNext, OnClickGoodDesc, OnClickBadPrev, OnClickBadNext, OnClickBadDesc,
             OnclickCommentDetail, OnClickYes)

  engine::Ref<engine::Text> UnitName, BestCommentWriter, BestComment, CommentTextDesc, GoodText, BadText;
  engine::Ref<engine::Rectangle> BestCommentRect;
  engine::Ref<engine::Button> BestCommentDetailButton, GoodPrev, GoodNext, BadPrev, BadNext;
  engine::Ref<engine::TextInput> CommentText;
  FIELDS(UnitName, BestCommentWriter, BestComment, CommentTextDesc, GoodText, BadText, BestCommentRect,
         BestCommentDetailButton, GoodPrev, GoodNext, BadPrev, BadNext, CommentText)

  void onCreated() override;

 private:
  struct Picker {
    engine::Ref<engine::Text> label;
    engine::Ref<engine::Button> previous, next;
    std::vector<std::string> phrases;
    int index = 0;
    void step(int by);
  };

  static BookCommentRegisterPopup& open(const std::vector<int>& heroes, ReviewMacroScript::Kind kind, Written written);
  void setMacroDesc(ReviewMacroScript::Kind kind);
  auto showingBest();
  void showBest(const std::string& nickname, const std::string& msg);

  static BookCommentRegisterPopup& only();

  Written resultFunc;
  std::vector<int> subject;  // ids of the heroes that the review is about
  std::string untaken;
  Picker good, bad;
  std::string bestCommentString;
};
