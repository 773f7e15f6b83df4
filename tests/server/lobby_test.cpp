#include "data/player/hero_requests.h"
#include "events/event_record.h"
#include "events/event_requests.h"
#include "lobby/lobby_requests.h"
#include "play_test.h"
#include "rewards/history/record_view.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/contains.h"
#include "shop/shop_requests.h"
#include "tutorial/click_school_script.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_requests.h"

using namespace engine;
using namespace std::chrono_literals;
using LobbyRequestTest = PlayTest;

TEST_F(LobbyRequestTest, DailyCountersMissionsAndGift) {
  logIn("Rowan", [](PlayerState& account) { account.record_info.DailyDefencePlay = 5; });
  for (int i = 0; i < 3; ++i) win(1);
  logIn();
  int answers = 0;
  for (int i = 0; i < 2; ++i) TimeUpdate::Request([&](const TimeUpdate&) { ++answers; });
  awaitReplies();
  EXPECT_EQ(answers, 2) << "both hear the one reply; a second one would wipe the day";
  EXPECT_EQ(record.DailyWorld, 3);
  EXPECT_TRUE(user.ValidStandardTime());

  const std::string mission = record.GetMission(1)->GetTitle();
  const auto toldInHistory = [] {
    return Record::GET_PLACE_DESC(RecordTypes::Place::Mission, RecordManager::Instance()->GetAllList().back().data);
  };
  EXPECT_TRUE(ask<MissionReward>(1).IsSucceed());
  EXPECT_EQ(std::pair(record.ExpMission, stored().exp_info.ExpMission), std::pair(1, 1));
  EXPECT_EQ(toldInHistory(), mission);
  EXPECT_TRUE(record.IsCompletedMission(1));
  EXPECT_TRUE(refuses<MissionReward>(Error::AlreadyTaken, 1));
  EXPECT_TRUE(refuses<MissionReward>(Error::NotReached, 2));
  EXPECT_TRUE(refuses<MissionReward>(Error::BadRequest, 4));

  now = now + 13h;
  EXPECT_FALSE(user.ValidStandardTime());
  ask<TimeUpdate>();
  EXPECT_EQ(record.DailyWorld, 0);
  EXPECT_EQ(record.ExpMission, 0);
  EXPECT_FALSE(record.IsCompletedMission(1));
  EXPECT_NE(record.GetMission(1)->GetTitle(), mission);
  EXPECT_EQ(toldInHistory(), mission);
  EXPECT_EQ(record.AttendanceCount, 2);
  expectAccountsMatch();
}

TEST_F(LobbyRequestTest, DailyCountersResetAfterLateLogin) {
  logIn();
  ask<TimeUpdate>();
  win(1);
  now = Date(2026, 6, 10, 23, 59, 56);
  logIn();
  EXPECT_EQ(record.DailyWorld, 1);
  TimeUpdate::isLoginUpdateComplete = false;  // as after a start of the client
  now = now + 8s;
  ask<TimeUpdate>();
  EXPECT_EQ(record.DailyWorld, 0);
  expectAccountsMatch();

  now = Date(2026, 6, 12, 23, 59, 56);
  logIn();  // the first of that day, which counts as well
  now = now + 8s;
  ask<TimeUpdate>();
  EXPECT_EQ(record.TotalAttendance, 4);
  expectAccountsMatch();
}

TEST_F(LobbyRequestTest, WrongClockCostsNothing) {
  const Date today = now, wrong(2037, 1, 1, 12);
  const auto logInAt = [&](Date date) {
    now = date;
    logIn();
    ask<TimeUpdate>();
  };
  const auto gifts = [this] {
    return std::ranges::count(mail(), int(RecordTypes::Place::Attendance), &MessageData::kind);
  };
  logIn("Rowan", [this](Account& account) {
    account.ball = 100, account.gold = 100'000;
    account.gain(Goods().AddHero(9), game->tables);
    for (int kind = 0; kind < LineupManager::MAX; ++kind) account.lineup(LineupManager::KIND(kind)) = {1, 2, 3, 7, 5};
  });
  ask<TimeUpdate>();
  EXPECT_TRUE(ask<MissionReward>(0).IsSucceed());
  EXPECT_EQ(gifts(), 1);
  logInAt(wrong);
  EXPECT_TRUE(ask<HeroExplorationStart>(9, 1).IsSucceed());
  EXPECT_EQ(ask<MessageList>(0).message_list.size(), 1u) << "that day's gift; the other mail has expired";
  for (const Date date : {today, wrong, today}) {
    logInAt(date);
    EXPECT_EQ(gifts(), 2) << "no day's gift comes twice, and the expired mail is back";
  }
  EXPECT_TRUE(refuses<MissionReward>(Error::AlreadyTaken, 0));
  now = now + 1h;
  EXPECT_TRUE(ask<HeroExplorationEnd>(1).IsSucceed());
  logInAt(today + 9h);
  EXPECT_TRUE(ask<HeroExplorationStart>(9, 1).IsSucceed());
  now = today + 1h;
  ask<NoticeList>();
  logInAt(today + 2h);
  EXPECT_TRUE(ask<HeroExplorationEnd>(1).IsSucceed()) << "another system has set the clock";
  logInAt(today + 24h);
  EXPECT_EQ(gifts(), 3);
  expectAccountsMatch();
  logInAt(today + 48h);
  logInAt(today + 24h);
  prepareAccount("Rowan", [](Account& account) { account.record_info.DailySummon = account.league.tries = 5; });
  logInAt(today + 48h);
  EXPECT_EQ(record.DailySummon + storedAccount().league.tries, 0) << "the wrong clock has shown this day before";
  prepareAccount("Rowan", [](Account& account) { account.record_info.DailyWorldWin = 2; });
  logInAt(today + 72h);
  logInAt(today + 48h);
  EXPECT_EQ(record.DailyWorldWin, 2) << "the day's missions go on";
}

TEST_F(LobbyRequestTest, GiftsOfClockThatWasBehindDontExpire) {
  const Date today = now;
  for (const Date date : {today, Date(1970, 1, 1, 12), Date(1970, 1, 6), today + 1h}) {
    now = date;
    logIn();
  }
  EXPECT_EQ(std::ranges::count(mail(), int(RecordTypes::Place::Attendance), &MessageData::kind), 3);
}

TEST_F(LobbyRequestTest, WorldMissionsAreKeptAndPaidOnceWhileClockIsWrong) {
  const Date monday(2026, 6, 15, 12);
  const auto progressAt = [&](Date date) {
    now = date;
    logIn();
    ask<TimeUpdate>();
    return storedAccount().worldMissions.at(0).c;
  };
  const auto letters = [this] {
    return std::ranges::count(mail(), int(RecordTypes::Place::StageWeekMission), &MessageData::kind);
  };
  logIn("Rowan", [this](Account& account) {
    clearUpTo(account, 12);
    for (StageInfo& stage : account.stage_info) stage.stage_reward = stage.id <= 12;
  });
  progressAt(monday);
  prepareAccount("Rowan", [](Account& account) { account.worldMissions.at(0).c = 1; });
  progressAt(monday + 24h);
  prepareAccount("Rowan", [](Account& account) { account.worldMissions.at(0).c = 2; });
  progressAt(monday + 96h);
  EXPECT_EQ(progressAt(monday + 25h), 2);
  progressAt(monday + 168h);
  EXPECT_EQ(progressAt(monday + 48h), 2);
  prepareAccount("Rowan", [](Account& account) { account.worldMissions.at(0).c = 1000; });
  for (const int hours : {169, 49, 170}) progressAt(monday + std::chrono::hours(hours));
  EXPECT_EQ(letters(), 1);
}

TEST_F(LobbyRequestTest, TradeMissionCostsBalls) {
  logIn("Rowan", [](Account& account) { account.ball = 130; });
  ask<TimeUpdate>();
  EXPECT_EQ(ask<MissionReward>(0).r_ball_super, 1);
  EXPECT_EQ(user.Ball, 30);
  expectAccountsMatch();
}

TEST_F(LobbyRequestTest, MailIsPagedAndTakenOnce) {
  logIn("Rowan", [](Account& account) {
    for (int i = 0; i < 24; ++i) account.send(RecordTypes::Place::EventWord, Goods().AddChip(10));
  });
  const MessageList page = ask<MessageList>(0);
  ASSERT_EQ(page.message_list.size(), 20u);
  EXPECT_EQ(page.message_list[0].remain_time, 30 * 24 * 3600);
  EXPECT_EQ(ask<MessageList>(page.message_list.back().seq).message_list.size(), 5u) << "with the day's gift";

  ask<NoticeList>();
  EXPECT_EQ(ask<MessageRecv>(3, RecordTypes::Place::EventWord, "").r_chip, 10);
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 24);
  EXPECT_TRUE(refuses<MessageRecv>(Error::NotFound, 3, RecordTypes::Place::EventWord, ""));
  EXPECT_EQ(ask<MessageRecvAll>().r_chip, 230);
  expectAccountsMatch();

  prepareAccount("Rowan", [](Account& account) { account.app_review.clear(); });
  EXPECT_TRUE(ask<AppReview>().IsSucceed());
  EXPECT_TRUE(refuses<AppReview>(Error::AlreadyTaken));
  now = now + std::chrono::days(31);
  logIn();
  EXPECT_EQ(ask<NoticeList>().m_c, 1) << "only today's is left";
}

TEST_F(LobbyRequestTest, FirstNoticesAreReadButNewest) {
  logIn();
  ask<NoticeList>();
  bool wasTooSoon = false;
  NoticeList::Request({}, [&] { wasTooSoon = true; });
  awaitReplies();
  EXPECT_TRUE(wasTooSoon);
  EXPECT_FALSE(RecordManager::Instance()->isNoticeRead(3));
  EXPECT_TRUE(RecordManager::Instance()->isNoticeRead(1));
  EXPECT_EQ(UIDataManager::Instance()->messageCount(), 1);
  EXPECT_TRUE(ask<NoticeContent>(1).content.starts_with("Ink"));
  EXPECT_EQ(ask<NoticeContent>(99).E, "7");
  EXPECT_EQ(takeBoxText(), "");
}

TEST_F(LobbyRequestTest, LessonsPayOnlyWhenDone) {
  logIn("Rowan", [this](Account& account) { clearUpTo(account, 1); });
  EXPECT_TRUE(refuses<ClickSchoolReward>(Error::NotReached, 101)) << "the first lesson begins the school";
  ask<ClickSchoolReward>(1);
  EXPECT_TRUE(refuses<ClickSchoolReward>(Error::Locked, 22)) << "it asks for nothing, but hasn't opened";
  for (const auto& lesson : ClickSchoolScript::GET_LIST()) {
    if (record.IsAlreadyRewardSchool(lesson->id)) continue;
    const bool isDone = lesson->IsOpen() && lesson->IsComplete();
    EXPECT_EQ(ask<ClickSchoolReward>(lesson->id).IsSucceed(), isDone) << lesson->id;
  }
  takeBoxText();
  EXPECT_TRUE(refuses<ClickSchoolReward>(Error::AlreadyTaken, 101));
  EXPECT_TRUE(refuses<ClickSchoolReward>(Error::NotReached, 102));
  expectAccountsMatch();
}

TEST_F(LobbyRequestTest, TutorialHeroChoiceAndEnd) {
  logIn("Rowan", [](Account& account) {
    account.tutorial = {{103}, {}};
    account.hero_info.clear();
    account.school_record_info.HeroCollection.clear();
    for (int kind = 0; kind < LineupManager::MAX; ++kind) account.lineup(LineupManager::KIND(kind)).assign(5, 0);
  });
  EXPECT_TRUE(refuses<StageStart>(Error::IncompleteLineup, 1));
  TutorialManager::Instance()->isPause = true;  // the client doesn't play the steps that the replies name
  EXPECT_EQ(ask<TutorialPlay>(103, 0).play_id, 104);
  EXPECT_EQ(ask<TutorialPlay>(104, 0).play_id, 104) << "a choice stays until it is made";
  EXPECT_EQ(ask<TutorialPlay>(104, 6).play_id, 105);
  EXPECT_EQ(record.HeroCollection, std::vector{6});
  EXPECT_EQ(stored().tutorial.play_tutorial, std::vector{105});
  EXPECT_EQ(stored().l_world[0], 6);

  EXPECT_EQ(ask<TutorialPlay>(104, 0).play_id, 105) << "a late report doesn't bring the choice back";
  TutorialSkip::Request(104);
  ASSERT_TRUE(app->runUntil([] { return !TutorialManager::Instance()->isPause; }));  // the reply ends the pause
  TutorialManager::Instance()->isPause = true;
  awaitReplies();
  EXPECT_FALSE(contains(stored().tutorial.play_tutorial, 104));

  ask<TutorialPlay>(104, 3);
  EXPECT_EQ(takeBoxText(), Lang::MSG("NetworkError"));
  EXPECT_EQ(stored().hero_info.size(), 1u);
  prepareAccount("Rowan", [](Account& account) { account.tutorial.play_tutorial = {107}; });
  EXPECT_EQ(ask<TutorialPlay>(107, 5).play_id, 105) << "no choice is left out";
  logIn("Rowan", [](Account& account) { account.tutorial.play_tutorial = {104}; });
  EXPECT_EQ(stored().tutorial.play_tutorial, std::vector{105}) << "as after an update that reorders the choices";

  for (int report = 0; report < 2; ++report) ask<TutorialPlay>(119, 0);
  EXPECT_GT(user.GetSuperPassRemainTime(), 0);
  EXPECT_EQ(mail().size(), 2u) << "the day's gift, and one for the super pass";

  ask<TutorialPlay>(120, 0);  // the client then reports step 121, the last one, by itself
  EXPECT_TRUE(TutorialManager::Instance()->IsEventTutorialPlaying());
  EXPECT_EQ(toJson(stored().tutorial), R"({"play_tutorial":[],"complete_tutorial":[1]})");

  TutorialSkip::Request(31);
  awaitReplies();
  EXPECT_EQ(stored().tutorial.play_tutorial, std::vector{3102}) << "the first step that can't be skipped";
}

TEST_F(LobbyRequestTest, WordEventCountsBattles) {
  logIn("Rowan", [](Account& account) { account.event_word_completion.emplace().e_c = 6; });
  EXPECT_TRUE(refuses<EventWordExchange>(Error::NotReached, 0));
  EXPECT_TRUE(refuses<EventWordCompletion>(Error::NotReached, 0));
  for (int i = 0; i < 6; ++i) win(1);
  EXPECT_EQ(EventRecord::Instance()->event_word_completion_info->t_p, 1);
  EXPECT_TRUE(refuses<EventWordExchange>(Error::BadRequest, 4));
  EXPECT_TRUE(ask<EventWordExchange>(0).IsSucceed());
  EXPECT_TRUE(ask<EventWordCompletion>(0).IsSucceed());
  EXPECT_TRUE(refuses<EventWordCompletion>(Error::AlreadyTaken, 0));
  EXPECT_EQ(mail().size(), 3u);
  now = now + std::chrono::days(28);
  EXPECT_TRUE(refuses<EventWordCompletion>(Error::OfferOver, 1));
}

TEST_F(LobbyRequestTest, NewsGiftsComeOnSchedule) {
  const auto goldAfter = [this](TimeSpan wait) {
    now = now + wait;
    logIn();
    const MessageData& last = mail().back();
    return RecordTypes::Place(last.kind) == RecordTypes::Place::EventPush ? last.gold : 0;
  };
  EXPECT_EQ(goldAfter(0h), 0);
  EXPECT_EQ(goldAfter(4h), 200);
  EXPECT_EQ(goldAfter(12h), 100);
  const std::size_t letters = mail().size();
  goldAfter(30min);
  EXPECT_EQ(mail().size(), letters);
  EXPECT_EQ(goldAfter(std::chrono::days(28)), 0);
}

TEST_F(LobbyRequestTest, NewsGiftsComeWithoutNewLogin) {
  logIn();
  const auto newsInMailbox = [this] {
    return std::ranges::count(ask<MessageList>(0).message_list, int(RecordTypes::Place::EventPush), &MessageData::kind);
  };
  EXPECT_EQ(newsInMailbox(), 0);
  now = now + 2h;
  const int letters = ask<NoticeList>().m_c;
  EXPECT_EQ(newsInMailbox(), 1);
  now = now + 11h;  // this is past midnight
  EXPECT_EQ(ask<NoticeList>().m_c, letters + 1);
  EXPECT_EQ(newsInMailbox(), 2);
}

TEST_F(LobbyRequestTest, ConquestRewardComesByMail) {
  logIn("Rowan", [](Account& account) { std::tie(account.conquestGold, account.conquestMod) = std::pair(5000, 201); });
  logIn();
  const auto isFromConquest = [](const MessageData& mail) { return mail.kind == int(RecordTypes::Place::Conquest); };
  ASSERT_EQ(std::ranges::count_if(mail(), isFromConquest), 1);
  const std::int64_t number = std::ranges::find_if(mail(), isFromConquest)->seq;
  EXPECT_EQ(ask<MessageRecv>(number, RecordTypes::Place::Conquest, "").r_gold, 5000);
  EXPECT_EQ(Account::count(stored().mod_info, 201), 1);
}

TEST_F(LobbyRequestTest, ConquestEndedByServerPaysAtLeastItsPrice) {
  constexpr int price = 30'000, goldOfAPoint = 500;
  int expected = 0;
  for (const int stars : {10, 100}) {
    logIn("Rowan", [&](Account& account) {
      std::tie(account.gold, account.conquestStake) = std::pair(0, price);
      account.conquest = rewards::Conquest{.stars = stars, .battles = 1};
    });
    logIn();
    expected += std::max(price, stars * goldOfAPoint);
    int paid = stored().gold;
    for (const MessageData& one : mail()) paid += one.kind == int(RecordTypes::Place::Conquest) ? one.gold : 0;
    EXPECT_EQ(paid, expected);
  }
}

TEST_F(LobbyRequestTest, ReadOnlyRequestStoresNothing) {
  logIn();
  ask<NoticeList>();
  const std::string before = storedText();
  now = now + 1min;
  ask<NoticeList>();
  EXPECT_EQ(storedText(), before);
}

TEST_F(LobbyRequestTest, FoolsDayEvent) {
  logIn();
  EXPECT_TRUE(refuses<EventFoolsDayBox>(Error::OfferOver));
  now = Date(2027, 3, 31, 12);
  do {
    now = now + 24h;
    logIn();
  } while (EventRecord::Instance()->event_fools_day.value().l != EventFoolsDay::WORLD);

  const std::int64_t pause = ask<EventFoolsDayBox>().time;
  EXPECT_TRUE(refuses<EventFoolsDayBox>(Error::NotReached));
  now = now + std::chrono::seconds(pause);
  EXPECT_TRUE(ask<EventFoolsDayBox>().IsSucceed());
  EXPECT_TRUE(refuses<EventFoolsDayLulu>(Error::NotReached));
  for (int i = 0; i < 5; ++i) win(1);
  ask<EventFoolsDayLulu>();
  EXPECT_TRUE(EventRecord::Instance()->event_fools_day->l_b);
  EXPECT_TRUE(refuses<EventFoolsDayLulu>(Error::AlreadyTaken));
  expectAccountsMatch();
}
