#include "lobby/board/notice_board.h"

#include "core/tables/lang.h"
#include "core/ui/zq_color.h"
#include "data/records/record_manager.h"
#include "engine/motion/animator.h"
#include "engine/ui/text.h"
#include "lobby/lobby_requests.h"
#include "lobby/ui_view_manager.h"

using namespace engine;

REGISTER(NoticeBoard)

void NoticeBoard::onCreated() { listen(NoticeList::noticesStored, &NoticeBoard::setNoticeData); }

void NoticeBoard::onEnabled() {
  OnUpdateTitleEvent(Lang::MSG("NOTICE"));
  animator->play("On");
  setNoticeData();
  NoticeList::Request({});
}

void NoticeBoard::setNoticeData() {
  const std::vector<RecordTypes::NoticeData>& stored = RecordManager::Instance()->GetNoticeDataList();
  for (std::size_t slot = 0; slot < NOTICE_MAX; ++slot) {
    const RecordTypes::NoticeData notice = slot < stored.size() ? stored[slot] : RecordTypes::NoticeData();
    noticeNumber[slot] = notice.number;
    NoticeTitle[slot]->setText(notice.title);
    NoticeTitle[slot]->setColor(ZQColor::GetColor(notice.read ? ZQColor::NORMAL_DARK : ZQColor::NORMAL));
  }
}

void NoticeBoard::OnClickNoticeText(int index) {
  const auto slot = std::size_t(index);
  if (NoticeTitle.at(slot)->text().empty()) return;
  UIViewManager::Instance()->PushView(View::message, "notice," + std::to_string(noticeNumber.at(slot)));
}
