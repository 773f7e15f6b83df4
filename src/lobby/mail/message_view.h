// The mailbox: the operators' notices, the mail with its gifts, and the history of everything received.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"

class NoticeView;
class TabBar;
struct ListedMail;
struct MessageList;
struct MessageRecv;

class MessageView : public engine::Component {
  COMPONENT(MessageView, engine::Component)

  enum View : int { None = -1, Notice = 0, Message = 1, Record = 2 };
  using Mail = engine::SharedRef<ListedMail>;

  // Opens the page "record", "message" or "notice"; "notice,3" also opens notice 3. Without data, opens the page that
  // has something new, or else the history.
  void InitAction(const std::string& data);
  void ChangeView(int view);
  void ClickGetAll();
  void take(const Mail& mail);
  OPERATIONS(ChangeView, ClickGetAll)

  View selectedView = None;
  std::vector<Mail> messageList;

  engine::Ref<TabBar> Tabs;
  engine::Ref<NoticeView> noticeView;
  engine::Ref<engine::List> MessageListContent;
  engine::Ref<engine::Button> GetAllButton;
  GameObject noMsg;
  FIELDS(Tabs, noticeView, MessageListContent, GetAllButton, noMsg)

  void onCreated() override;
  void onDisabled() override;

 private:
  void turnTo(View view, const std::string& notice = "");
  void ListChangeHandler();
  void askForPage(const std::function<void(bool broughtMore)>& then = {});
  bool list(const MessageList& page);
  void received(const Mail& mail, const MessageRecv& reply);
  void deleteData(std::int64_t seq);
  void takeAllListed();
  void clearList();
  void showRows();
  void countMail();

  std::int64_t lastMessageSeq = 0;
};
