#include "lobby/mail/message_view.h"

#include "core/sound/sound_manager.h"
#include "core/ui/tab_bar.h"
#include "core/ui/ui_view.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/records/record_manager.h"
#include "engine/base/split.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/list.h"
#include "lobby/mail/attachments.h"
#include "lobby/mail/message.h"
#include "lobby/mail/notice_view.h"
#include "rules/errors.h"

using namespace engine;

REGISTER(MessageView)

namespace {

constexpr std::size_t LIST_VIEW_COUNT = 6;  // visible rows
constexpr float takenTime = 0.3f;           // seconds until a row disappears after its gifts were taken

MessageView::View pageWithNews() {
  if (NoticeView::hasUnread()) return MessageView::Notice;
  return UIDataManager::Instance()->messageCount() > 0 ? MessageView::Message : MessageView::Record;
}

void writeIntoHistory(const ListedMail& mail) {
  RecordManager::Instance()->ItemGet(RecordManager::CREATE_GET_INFO(
      RecordTypes::Place(mail.data.kind), goodsOf(mail.data), Date::localNow(), mail.placeData()));
}

}  // namespace

void MessageView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
  listen(MessageListContent->pulledPastEnd, &MessageView::ListChangeHandler);
}

void MessageView::onDisabled() {
  selectedView = None;
  messageList.clear();
}

void MessageView::InitAction(const std::string& data) {
  clearList();
  if (data.empty()) return turnTo(pageWithNews());
  const std::vector<std::string> parts = split<std::string>(data, ',');
  if (parts[0] == "record") turnTo(Record);
  if (parts[0] == "message") turnTo(Message);
  if (parts[0] == "notice") turnTo(Notice, parts.size() > 1 ? parts[1] : "");
}

void MessageView::ChangeView(int view) {
  const bool hasFailed = view == Message && messageList.empty() && !noMsg->active();
  if (view != selectedView || hasFailed) turnTo(View(view));
}

void MessageView::turnTo(View view, const std::string& notice) {
  selectedView = view;
  Tabs->select(view);
  if (view == Notice) noticeView->init(notice);
  if (view == Message) askForPage();
}

void MessageView::ListChangeHandler() {
  if (!HttpAgent::awaited<MessageList>() && messageList.size() > LIST_VIEW_COUNT) askForPage();
}

// After a failed request the list stays as it is. `then` runs if it succeeds, and is told whether there were more
// mails.
void MessageView::askForPage(const std::function<void(bool)>& then) {
  MessageList::Request(lastMessageSeq, whileAlive([this, then](const MessageList& reply) {
                         if (reply.IsSucceed()) {
                           const bool broughtMore = list(reply);
                           if (then) then(broughtMore);
                         } else if (then) {
                           WarnOfError(reply);
                         }
                       }));
}

bool MessageView::list(const MessageList& page) {
  std::vector<Mail> more;
  for (const MessageData& data : page.message_list) {
    if (std::ranges::any_of(messageList, [&data](const Mail& mail) { return mail->data.seq == data.seq; })) continue;
    more.push_back(std::make_shared<ListedMail>(ListedMail{data}));
    lastMessageSeq = data.seq;
  }
  const bool isFirstPage = messageList.empty();
  messageList.insert(messageList.end(), more.begin(), more.end());
  isFirstPage ? showRows() : MessageListContent->append(more);
  countMail();
  return !more.empty();
}

void MessageView::showRows() {
  MessageListContent->setRows<::Message>(messageList);
  GetAllButton->setInteractable(!messageList.empty());
}

void MessageView::countMail() {
  noMsg->setActive(messageList.empty());
  UIDataManager::Instance()->setMessageCount(int(messageList.size()));
}

void MessageView::clearList() {
  lastMessageSeq = 0;
  messageList.clear();
  noMsg->setActive(false);
  showRows();
}

void MessageView::take(const Mail& mail) {
  MessageRecv::Request(mail->data.seq, RecordTypes::Place(mail->data.kind), mail->placeData(),
                       whileAlive([this, mail](const MessageRecv& reply) { received(mail, reply); }));
}

void MessageView::received(const Mail& mail, const MessageRecv& reply) {
  if (reply.E == codeOf(Error::NotFound)) deleteData(mail->data.seq);  // the mail expired while it was listed
  if (!reply.IsSucceed()) return;
  mail->isTaken = true;
  MessageListContent->redraw();
  SoundManager::instance()->PlayUISound(SoundManager::reward_get);
  after(takenTime, [this, seq = mail->data.seq] { deleteData(seq); });
}

void MessageView::deleteData(std::int64_t seq) {
  if (std::erase_if(messageList, [seq](const Mail& mail) { return mail->data.seq == seq; }) == 0) return;
  const float position = MessageListContent->vertical();
  showRows();
  MessageListContent->setVertical(position);
  countMail();
  if (messageList.empty()) askForPage();  // an empty list can't be pulled for more
}

// Lists all pages before taking everything, because the server gives out all mail at once, and only the listed mails
// tell the history where a gift came from.
void MessageView::ClickGetAll() {
  if (messageList.empty()) return;
  askForPage([this](bool broughtMore) {
    if (broughtMore) return ClickGetAll();
    takeAllListed();
  });
}

void MessageView::takeAllListed() {
  MessageRecvAll::Request(whileAlive([this](const MessageRecvAll& reply) {
    if (!reply.IsSucceed()) return;
    for (const Mail& mail : messageList)
      if (!mail->isTaken && mail->secondsLeft() > 0) writeIntoHistory(*mail);  // expired mails aren't given out
    clearList();
    countMail();
  }));
}
