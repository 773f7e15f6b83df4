#include "lobby/mail/notice_view.h"

#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message_gm.h"
#include "data/records/record_manager.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "lobby/lobby_requests.h"
#include "rules/errors.h"

using namespace engine;

REGISTER(NoticeView)
REGISTER(Notice)

namespace {

const std::vector<RecordTypes::NoticeData>& stored() { return RecordManager::Instance()->GetNoticeDataList(); }

void tell(const std::string& text) { PopupMessageGM::SHOW({}, Lang::MSG("PlaceMessageAdmin"), text, true, {}, true); }

}  // namespace

bool NoticeView::hasUnread() { return !std::ranges::all_of(stored(), &RecordTypes::NoticeData::read); }

// The list may arrive while the page is open, because the lobby requests it, too.
void NoticeView::onCreated() { listen(NoticeList::noticesStored, &NoticeView::showRows); }

void NoticeView::init(const std::string& number) {
  NoticeRows->setRows<Notice>(std::vector<RecordTypes::NoticeData>());
  Nomessage->setActive(false);
  const auto list = [this, toOpen = parseInt(number).value_or(0)] { SetNoticeList(toOpen); };
  const auto answered = [list](const NoticeList& reply) {
    if (reply.IsSucceed()) list();
  };
  NoticeList::Request(whileAlive(answered), list);
}

void NoticeView::SetNoticeList(int number) {
  showRows();
  if (std::ranges::count(stored(), number, &RecordTypes::NoticeData::number) > 0) open(number);
}

void NoticeView::showRows() {
  NoticeRows->setRows<Notice>(stored());
  Nomessage->setActive(stored().empty());
}

void NoticeView::open(int number) {
  NoticeContent::Request(number, whileAlive([this, number](const NoticeContent& reply) {
                           if (reply.IsSucceed()) {
                             tell(TimeUtil::ConverterUTCToTime(reply.content));
                             RecordManager::Instance()->SetNoticeRead(number);
                             NoticeRows->redraw();
                           } else if (reply.E == codeOf(Error::NotFound)) {
                             tell(Lang::MSG("NOTICE_IS_REMOVE"));
                             RecordManager::Instance()->RemoveNoticeData(number);
                             showRows();
                           }
                         }));
}

void Notice::SetData(const RecordTypes::NoticeData& notice) {
  number = notice.number;
  desc->setText(notice.title);
  date->setText(format("{0:yyyy.MM.dd}", notice.date));
  newIcon->setActive(!RecordManager::Instance()->isNoticeRead(number));
}

void Notice::OnClickNotice() { object().getInParents<NoticeView>()->open(number); }
