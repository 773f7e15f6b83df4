#include "community/book/book_hero_info_comment.h"

#include "community/book/book_comment_detail_popup.h"
#include "core/tables/written.h"
#include "core/ui/plain_text.h"
#include "core/ui/zq_color.h"
#include "data/player/user_data.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BookHeroInfoComment)

namespace {
const Color NONE_SELECT_COLOR = Color::rgb(0x8E8E8E);
}

bool BookHeroInfoComment::CommnetData::isMine() const { return nickname == UserData::Instance()->Nickname; }

void BookHeroInfoComment::SetData(const Data& data, bool ofScan) {
  if (!data) return;
  commentData = data;
  isScanInfo = ofScan;
  UpdateData();
}

void BookHeroInfoComment::UpdateData() {
  CommnetData& review = *commentData;
  if (!std::exchange(review.line_check_complete, true))
    if (const TwoLines lines = lineOverCalculrate(review.msg, *Comment); lines.isCut)
      review.line_over_text = lines.text;
  DeleteButton->setActive(!isScanInfo && review.isMine());
  DetailButton->setActive(!review.line_over_text.empty());
  Nickname->setText(plainText(review.nickname));
  Nickname->setColor(ZQColor::GetColor(review.isMine() ? ZQColor::YELLOW : ZQColor::NORMAL));
  WriteDate->setText(toText(review.wrtime, "MM-dd"));
  UpCount->setText(written(review.like));
  DownCount->setText(written(review.unlike));
  Comment->setText(review.line_over_text.empty() ? plainText(review.msg) : review.line_over_text);
  CommentBox->setColor(review.is_selected ? Color{1, 1, 1, 1} : NONE_SELECT_COLOR);
  RecommendUp->setActive(review.recommend == BookReviews::For);
  RecommendDown->setActive(review.recommend == BookReviews::Against);
}

// Passes a copy, as listeners may fill this row with another review.
void BookHeroInfoComment::raise(Event<const Data&>& action) const {
  if (const Data data = commentData; data && !isScanInfo) action(data);
}

void BookHeroInfoComment::OnClickDetailButton() {
  const Data data = commentData;
  OnClickComment();
  if (data) BookCommentDetailPopup::SHOW(*CommentBox->object().rectangle(), data->msg);
}
