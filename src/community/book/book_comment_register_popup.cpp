#include "community/book/book_comment_register_popup.h"

#include "community/book/book_builds.h"
#include "community/book/book_comment_detail_popup.h"
#include "community/book/review_requests.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "core/ui/variable_screen.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "rules/text_lengths.h"

using namespace engine;

REGISTER(BookCommentRegisterPopup)

auto BookCommentRegisterPopup::showingBest() {
  return whileAlive([this](const auto& reply) {
    reply.IsSucceed() ? showBest(reply.nickname, reply.msg) : BestComment->setText("");
  });
}

void BookCommentRegisterPopup::SHOW(int hero_id, Written written) {
  BookCommentRegisterPopup& popup = open({hero_id}, ReviewMacroScript::Hero, std::move(written));
  AnalyticsHeroTopRecommend::Request(hero_id, popup.showingBest());
}

void BookCommentRegisterPopup::SHOW(const std::vector<int>& hero_ids, Written written) {
  BookCommentRegisterPopup& popup = open(hero_ids, ReviewMacroScript::Lineup, std::move(written));
  AnalyticsHeroLineUpTopRecommend::Request(joinIds(hero_ids), popup.showingBest());
}

BookCommentRegisterPopup& BookCommentRegisterPopup::only() {
  return *findPath("/UI/PopCanvas/BookCommentRegisterPopup")->get<BookCommentRegisterPopup>();
}

void BookCommentRegisterPopup::TAKEN() { only().untaken.clear(); }

BookCommentRegisterPopup& BookCommentRegisterPopup::open(const std::vector<int>& heroes, ReviewMacroScript::Kind kind,
                                                         Written written) {
  BookCommentRegisterPopup& popup = only();
  popup.resultFunc = std::move(written);
  popup.UnitName->setText("[" + book::namesOf(heroes) + "]");
  popup.BestCommentWriter->setText(Lang::MSG("LOADING_COMMENT2"));
  popup.BestComment->setText(Lang::MSG("LOADING_COMMENT1"));
  popup.BestCommentDetailButton->setInteractable(false);
  popup.CommentTextDesc->setText(
      Lang::MSG(kind == ReviewMacroScript::Hero ? "REGISTER_HERO_COMMMENT" : "REGISTER_LINE_UP_COMMMENT"));
  if (std::exchange(popup.subject, heroes) != heroes) popup.untaken.clear();
  popup.CommentText->setText(popup.untaken);
  popup.setMacroDesc(kind);
  popup.object().get<VariableScreen>()->Show();
  return popup;
}

void BookCommentRegisterPopup::onCreated() {
  CommentText->setLimit(text_length::longestReview);
  CommentText->ended.add([this](const std::string& text) { CommentText->setText(std::string(trimmed(text))); });
}

void BookCommentRegisterPopup::showBest(const std::string& nickname, const std::string& msg) {
  if (nickname.empty()) {
    BestCommentWriter->setText(Lang::MSG("NO_REVIEW_MESSAGE1"));
    BestComment->setText(Lang::MSG("NO_REVIEW_MESSAGE2"));
    return;
  }
  bestCommentString = msg;
  const TwoLines lines = lineOverCalculrate(msg, *BestComment);
  BestCommentWriter->setText(format(Lang::MSG("BEST_COMMENT_WRITER"), plainText(nickname)));
  BestComment->setText(lines.text);
  BestCommentDetailButton->setInteractable(lines.isCut);
}

void BookCommentRegisterPopup::OnclickCommentDetail() {
  BookCommentDetailPopup::SHOW(*BestCommentRect, bestCommentString);
}

void BookCommentRegisterPopup::setMacroDesc(ReviewMacroScript::Kind kind) {
  good = {GoodText, GoodPrev, GoodNext, ReviewMacroScript::GET_DESC_LIST(kind, ReviewMacroScript::Good)};
  bad = {BadText, BadPrev, BadNext, ReviewMacroScript::GET_DESC_LIST(kind, ReviewMacroScript::Bad)};
  good.step(0);
  bad.step(0);
}

void BookCommentRegisterPopup::Picker::step(int by) {
  const int last = int(phrases.size()) - 1;
  index = std::clamp(index + by, 0, std::max(last, 0));
  label->setText(phrases.empty() ? "" : phrases[std::size_t(index)]);
  previous->setInteractable(index > 0);
  next->setInteractable(index < last);
}

void BookCommentRegisterPopup::OnClickGoodDesc() { CommentText->setText(GoodText->text()); }
void BookCommentRegisterPopup::OnClickBadDesc() { CommentText->setText(BadText->text()); }

// Clears the callback, so that a second press during the fade sends nothing.
void BookCommentRegisterPopup::OnClickYes() {
  if (const Written written = std::exchange(resultFunc, nullptr)) {
    untaken = CommentText->text();
    written(untaken);
  }
  object().get<VariableScreen>()->Done();
}
