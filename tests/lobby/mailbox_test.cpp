#include "core/tables/lang.h"
#include "core/ui/popup_message_gm.h"
#include "data/player/ui_data_manager.h"
#include "data/records/record_manager.h"
#include "engine/net/network_faults.h"
#include "engine/ui/list.h"
#include "lobby/lobby_requests.h"
#include "lobby/mail/message.h"
#include "lobby/mail/message_view.h"
#include "lobby/mail/notice_view.h"
#include "lobby/ui_view_manager.h"
#include "rules/errors.h"
#include "screen_test.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/letters.h"
#include "tour/unreliable_network.h"

using namespace engine;

namespace {

using Source = RecordTypes::Place;

Preparation gifts(int count) {
  return [count](Account& account) {
    for (int i = 0; i < count; ++i) account.send(Source::EventWord, Goods().AddChip(10));
  };
}

struct MailboxTest : ScreenTest {
  void openMail(const Preparation& preparation = {}) {
    enterLobby(preparation);
    go("Menu/Mailbox");
    go("MailTab");
  }
  static MessageView& mailbox() { return *findFirst<MessageView>(SceneObject::Search::All); }
  static std::vector<Ref<Message>> rows() { return findAll<Message>(); }
  static const std::vector<RecordTypes::GetInfo>& history() { return RecordManager::Instance()->GetAllList(); }
  UserData& user = *UserData::Instance();
};

}  // namespace

TEST_F(MailboxTest, FirstGiftIsMarkedTakenAndRecorded) {
  enterLobby();
  EXPECT_TRUE(isShown("newMarkMessage"));
  const int gold = user.Gold, balls = user.Ball;
  go("Menu/Mailbox");
  EXPECT_EQ(mailbox().selectedView, MessageView::Notice) << "one is unread";
  go("HistoryTab");
  EXPECT_TRUE(isShown("NoRecord"));
  look("history-empty");
  go("MailTab");
  go("GetButtonObject");
  EXPECT_EQ(user.Gold, gold + 1000);
  EXPECT_EQ(user.Ball, balls + 5);
  EXPECT_EQ(history().back().place, Source::Attendance);
  EXPECT_TRUE(isShown("noMsg"));
  back();
  EXPECT_FALSE(isShown("newMarkMessage"));
}

TEST_F(MailboxTest, TakingAllIncludesUnlistedMail) {
  openMail(gifts(49));
  EXPECT_EQ(mailbox().messageList.size(), 20u);
  for (const char* tab : {"HistoryTab", "MailTab"}) go(tab);
  EXPECT_EQ(mailbox().messageList.size(), 40u);
  go("GetButtonObject", 0.1f);
  go("GetAllButton", 1.5f);
  EXPECT_EQ(history().size(), 50u);
  EXPECT_EQ(user.Chip, stored().chip);
  EXPECT_TRUE(mail().empty());
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 0);

  go("HistoryTab");
  EXPECT_FALSE(isShown("NoRecord"));
  List& gains = *findShown("History/Scroll View")->get<List>();
  gains.setVertical(0);
  go("MailTab");
  go("HistoryTab");
  EXPECT_EQ(gains.vertical(), 1) << "the newest are there";
}

TEST_F(MailboxTest, PullingListLoadsNextPage) {
  openMail(gifts(24));
  mailbox().MessageListContent->setVertical(0);
  ASSERT_EQ(drag("MessageListContent", {0, 120}), "");
  wait();
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 25);
  back();
  go("Menu/Mailbox");
  go("MailTab");
  EXPECT_EQ(mailbox().messageList.size(), 20u) << "they are listed again";
}

TEST_F(MailboxTest, TabPressRetriesRefusedList) {
  enterLobby();
  go("Menu/Mailbox");
  http::setNetworkFaults([](const std::string& address) {
    return address.ends_with("/MessageList") ? http::NetworkFault{.body = R"({"E":"2"})"} : http::NetworkFault();
  });
  go("MailTab");
  EXPECT_TRUE(rows().empty());
  http::setNetworkFaults({});
  go("MailTab");
  EXPECT_EQ(rows().size(), 1u);
}

TEST_F(MailboxTest, ExpiredMailLeavesList) {
  openMail();
  Account account = storedAccount();
  account.mail.clear();
  game->accounts.save(account.nickname, account);
  go("GetButtonObject");
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(int(Error::NotFound)));
  EXPECT_TRUE(isShown("noMsg"));
}

TEST_F(MailboxTest, TakingAllSkipsExpiredMail) {
  // Not near a full hour, as a gift may arrive then.
  const Date now = Date::fromUnix(std::floor(Date::utcNow().toUnix() / 3600) * 3600 + 600);
  setWallClock([now] { return now; });
  openMail(gifts(1) + [now](Account& account) { account.mail.back().delete_date = serverTime(now + fromSeconds(60)); } +
           gifts(1));
  const std::size_t listed = mailbox().messageList.size();
  setWallClock([now] { return now + fromSeconds(120); });
  go("GetAllButton", 1.5f);
  EXPECT_TRUE(isShown("noMsg"));
  EXPECT_EQ(history().size(), listed - 1);
  EXPECT_EQ(user.Chip, stored().chip);
}

TEST_F(MailboxTest, MailBringsModsItemsAndSprays) {
  openMail(Preparation(thankForFirstWeek) + thankForFirstWeek + thankForFirstWeek);
  go("ShowButtonObject");
  EXPECT_TRUE(findFirst<PopupMessageGM>());
  back(1.5f);
  EXPECT_EQ(Account::count(stored().mod_info, 201), 1);
  ASSERT_EQ(history().size(), 1u);
  EXPECT_EQ(history()[0].place, Source::MessageAdmin);
  EXPECT_EQ(history()[0].itemInfo.size(), 3u);
  go("GetAllButton", 1.5f);
  EXPECT_EQ(Account::count(stored().spray_info, 1), 3);
  int owned = 0;
  user.GetModCount(201, owned);
  EXPECT_EQ(owned, 3);
}

TEST_F(MailboxTest, LateNoticesAppearOnOpenPage) {
  enterLobby();
  RecordManager::Instance()->CheckOldNotice({});
  HttpAgent::TIME_CHECK_CLEAR<NoticeList>();
  const SlowNetwork line(6);
  NoticeList::Request({});
  UIViewManager::Instance()->PushView(View::message, "notice");
  app->runFor(2);
  EXPECT_TRUE(isShown("Nomessage"));
  wait();
  EXPECT_EQ(findAll<Notice>().size(), 3u);
}

TEST_F(MailboxTest, BoardTitleOpensNotice) {
  enterLobby();
  go("NoticeButton");
  go("Notice/Title0", 1.5f);
  EXPECT_TRUE(findFirst<PopupMessageGM>());
  EXPECT_TRUE(RecordManager::Instance()->isNoticeRead(3));
  back();
  back();

  Account account = storedAccount();
  account.event_list.clear();
  game->accounts.save("Rowan", account);
  go("NoticeButton");
  go("Notice/Title1", 1.5f);
  EXPECT_EQ(RecordManager::Instance()->GetNoticeDataList().size(), 2u);
  back();
  back();

  UIViewManager::Instance()->PushView(View::message, "notice,99999999999x");
  wait();
  EXPECT_EQ(mailbox().selectedView, MessageView::Notice);
  EXPECT_FALSE(findFirst<PopupMessageGM>());
}
