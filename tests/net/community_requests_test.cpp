// Requests about clans, reviews and inquiries, from the client to the server and back.
#include "community/book/review_requests.h"
#include "community/clan/clan_data.h"
#include "community/clan/clan_requests.h"
#include "community/support/customer_requests.h"
#include "core/tables/lang.h"
#include "engine/base/format.h"
#include "login/account_requests.h"
#include "online_test.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/calendar.h"
#include "test_clock.h"

using namespace engine;
using namespace std::chrono_literals;
using Votes = BookReviews;

namespace {

// Plays out stories of clans, reviews and inquiries as a chain of requests, with several players
// taking turns. A login makes its player the sender of the requests that follow, and the optional
// function changes the account beforehand. The tests use ask where the reply's data matters and
// refusal where only its error code does. The server remembers what earlier players did, so the
// steps of a test depend on their order. Tests about days and weeks move the shared clock forward
// with pass.
struct CommunityTest : OnlineTest {
  void pass(TimeSpan span) { now = now + span; }

  // Returns the error code of the reply, 0 for none. Expects that the player is shown the error's text.
  template <class T, class... Arguments>
  int refusal(const Arguments&... arguments) {
    // The request comes first, because the box is filled in response to its reply. A reply without
    // E counts as "0", and then the text of a box isn't checked. Errors whose text has values
    // filled in can't be tested this way, as they differ from the plain ERROR_MSG.
    const std::string code = ask<T>(arguments...).E.value_or("0");
    const std::string words = takeBoxText();
    EXPECT_TRUE(code == "0" || (!words.empty() && words == Lang::ERROR_MSG(code))) << code << ": " << words;
    return std::stoi(code);
  }
  // Before this change a hero review is refused with 17, afterwards it is accepted. It applies to
  // all heroes of the account, so that tests can pick freely among them.
  static void seasoned(Account& account) {
    for (HeroInfo& hero : account.hero_info) hero.r = hero.t = 50;
  }

  // The weekday matters to the weekly rewards: five days later it is Saturday of the same week,
  // and another two days lead to the next Monday.
  TestClock now{Date(2027, 3, 1, 9)};  // a Monday
};

}  // namespace

TEST_F(CommunityTest, ClanFromFoundingToDissolution) {
  logIn("Rowan", [](Account& account) { account.gold = 3500; });
  // Marginalia exists before any player founds a clan. Other tests join it as number 1.
  EXPECT_EQ(refusal<ClanCreate>("Marginalia", false), int(Error::NameTaken));
  // These names contain a space, markup or a placeholder, or they imitate an existing name: the
  // zero-width space, variation selector and tag character are invisible, so the clan would look
  // like Marginalia although the strings differ.
  for (const char* name : {"Night owls", "<b>Owls", "{0}", "Marginalia\u200B", "Night\u3000owls", "Marginalia\uFE0F",
                           "Marginalia\U000E0020"})
    EXPECT_EQ(refusal<ClanCreate>(name, false), 38) << name;
  EXPECT_EQ(refusal<ClanCreate>("Readers", false), 0);
  // Founding costs 3000, and only the successful attempt was charged: 3500 - 3000 = 500. Bea's
  // 2999 below is therefore one short.
  EXPECT_EQ(UserData::Instance()->Gold, 500);
  EXPECT_EQ(ask<ClanChangeMsg>("Quiet, please").msg, "Quiet, please");
  // A master can neither leave the clan nor reset the account, since the clan would be left
  // without a master.
  EXPECT_EQ(refusal<ClanSecession>(), 44);
  EXPECT_EQ(refusal<InitAccount>(), 40);

  logIn("Bea", [](Account& account) { account.gold = 2999; });
  EXPECT_EQ(refusal<ClanCreate>("Writers", true), 12);
  // The new clan is at the end of the list. Its number is taken from there, because requests to
  // join name a clan by number.
  const ListedClan readers = ask<ClanList>(0).list.back();
  EXPECT_EQ(readers.name + ": " + readers.msg, "Readers: Quiet, please");
  // The clan was founded with false, so joining only files an application, and visible is false in
  // the reply. Cancelling it makes room for a new one, but a second application beside a waiting
  // one is refused with 40.
  EXPECT_FALSE(ask<ClanJoin>(readers.seq).visible);
  EXPECT_EQ(refusal<ClanJoinCancel>(), 0);
  EXPECT_EQ(refusal<ClanJoin>(readers.seq), 0);
  EXPECT_EQ(refusal<ClanJoin>(1), 40);
  EXPECT_EQ(refusal<ClanAccept>("Bea"), 41);
  // The fresh login shows that the waiting application reaches the client with the login data.
  logIn("Bea");
  EXPECT_EQ(ClanData::Instance()->state, ClanData::JoinWait);

  logIn("Rowan");
  EXPECT_EQ(ask<ClanIntroduce>("Readers").wait_user_list.at(0).l_world, stored("Bea").l_world);
  EXPECT_EQ(ClanData::Instance()->joinWaitCount, 1);
  // An applicant isn't a member yet and can't become master. The same request succeeds once Bea
  // has been accepted.
  EXPECT_EQ(refusal<ClanMandate>("Bea"), int(Error::UnknownPlayer));
  EXPECT_EQ(refusal<ClanAccept>("Bea"), 0);
  EXPECT_TRUE(ask<ClanChangeType>(true).visible);
  EXPECT_EQ(refusal<ClanMandate>("Bea"), 0);
  // Rowan has just handed over the clan and no longer has the right to dissolve it.
  EXPECT_EQ(refusal<ClanDeconstruction>(), 42);

  logIn("Bea");
  // The roles are now reversed: the new master can't exile herself, but can exile the founder.
  EXPECT_EQ(refusal<ClanExile>("Bea"), int(Error::MasterMustStay));
  EXPECT_EQ(refusal<ClanExile>("Rowan"), 0);
  EXPECT_EQ(ask<ClanInfo>().user_list.size(), 1u);
  EXPECT_EQ(refusal<ClanDeconstruction>(), 0);
  EXPECT_FALSE(ask<ClanList>(0).my_clan);
}

TEST_F(CommunityTest, ApplicantsAreVisibleToMaster) {
  logIn("Rowan", [](Account& account) { account.gold = 3000; });
  EXPECT_EQ(refusal<ClanCreate>("Readers", false), 0);
  for (const char* applicant : {"Ada", "Bea", "Cleo"}) {
    logIn(applicant);
    EXPECT_EQ(refusal<ClanJoin>(ask<ClanList>(0).list.back().seq), 0);
  }
  logIn("Rowan");
  EXPECT_EQ(refusal<ClanAccept>("Ada"), 0);
  // The master sees those still waiting in the order of their applications, without Ada, who was
  // accepted. A plain member and an outsider see nobody, and an applicant sees only herself. The
  // expected strings end in a space because the loop adds one after each name.
  const std::pair<const char*, std::string> cases[] = {
      {"Rowan", "Bea Cleo "}, {"Ada", ""}, {"Bea", "Bea "}, {"Dora", ""}};
  for (const auto& [reader, applicants] : cases) {
    logIn(reader);
    std::string told;
    for (const auto& applicant : ask<ClanIntroduce>("Readers").wait_user_list) told += applicant.nickname + " ";
    EXPECT_EQ(told, applicants) << reader;
  }
}

TEST_F(CommunityTest, RejectedApplicantStopsWaiting) {
  logIn("Rowan", [](Account& account) { account.gold = 3000; });
  EXPECT_EQ(refusal<ClanCreate>("Readers", false), 0);
  logIn("Bea");
  EXPECT_EQ(refusal<ClanJoin>(ask<ClanList>(0).list.back().seq), 0);
  logIn("Rowan");
  EXPECT_EQ(ask<ClanReject>("Bea").nickname, "Bea");
  // The rejection removed the application, so there is nobody left by that name to accept.
  EXPECT_EQ(refusal<ClanAccept>("Bea"), int(Error::UnknownPlayer));
}

TEST_F(CommunityTest, OpenedClanAdmitsApplicants) {
  logIn("Rowan", [](Account& account) { account.gold = 3000; });
  const ListedClan endpapers = ask<ClanList>(0).list.at(1);
  // The clan must be a closed one, or there would be no application to cancel. After the
  // cancellation Rowan is free to found a clan.
  ASSERT_FALSE(ask<ClanJoin>(endpapers.seq).visible);
  EXPECT_EQ(refusal<ClanJoinCancel>(), 0);
  EXPECT_FALSE(ask<ClanList>(0).my_clan);

  EXPECT_EQ(refusal<ClanCreate>("Readers", false), 0);
  logIn("Bea");
  EXPECT_FALSE(ask<ClanJoin>(ask<ClanList>(0).list.back().seq).visible);
  logIn("Rowan");
  // Opening the clan turns waiting applicants into members without a ClanAccept. Bea therefore
  // follows Rowan in user_list, and the waiting list is empty.
  EXPECT_TRUE(ask<ClanChangeType>(true).visible);
  const ClanIntroduce readers = ask<ClanIntroduce>("Readers");
  EXPECT_EQ(readers.user_list.at(1).nickname, "Bea");
  EXPECT_TRUE(readers.wait_user_list.empty());
}

TEST_F(CommunityTest, ClanRewardsArePaidOnceAWeek) {
  // Returns a function for logIn that adds the battles to each of the four totals, so fight(200)
  // adds 800 in sum.
  const auto fight = [](int battles) {
    return [battles](Account& account) {
      RecordInfo& record = account.record_info;
      for (int* const total : {&record.TotalWorld, &record.TotalLeague, &record.TotalDefence, &record.TotalSummon})
        *total += battles;
    };
  };
  logIn("Rowan", fight(500));
  ASSERT_TRUE(ask<ClanJoin>(1).visible);
  EXPECT_EQ(refusal<ClanAttendance>(), 0);
  // In this test 16 means that something was already done or collected, and 17 that it isn't
  // earned yet.
  EXPECT_EQ(refusal<ClanAttendance>(), 16);
  EXPECT_EQ(refusal<ClanAttendanceReward>(), 17);
  EXPECT_EQ(refusal<ClanMissionReward>(1), 17) << "battles from before don't count";

  // It is Saturday of the same week. The 200 battles per total fought since joining earn the
  // mission reward, which the 500 from before couldn't.
  pass(5 * 24h);
  awaitServersClock();
  logIn("Rowan", fight(200));
  EXPECT_EQ(refusal<ClanAttendanceReward>(), 0);
  EXPECT_EQ(UserData::Instance()->Gold, stored().gold);
  EXPECT_EQ(ask<ClanMissionReward>(1).r_ball_super, 1);
  EXPECT_EQ(refusal<ClanAttendanceReward>(), 16);
  EXPECT_EQ(refusal<ClanMissionReward>(1), 16);
  EXPECT_GE(ask<ClanIntroduce>("Marginalia").user_list.at(0).last_login, serverTime(Date::utcNow() - 24h));

  // Changing clans must not bring a second reward in the same week. The new clan's data already
  // marks both rewards as collected.
  EXPECT_EQ(refusal<ClanSecession>(), 0);
  EXPECT_TRUE(ask<ClanJoin>(3).visible);
  const OwnClan other = ask<ClanInfo>().my_clan.value();
  EXPECT_TRUE(other.a_c_r && other.m_r);
  EXPECT_EQ(refusal<ClanAttendanceReward>(), 16);

  // Monday begins a new week, which clears the marks and the mission count.
  pass(2 * 24h);
  awaitServersClock();
  const OwnClan next = ask<ClanInfo>().my_clan.value();
  EXPECT_FALSE(next.u_a_c || next.a_c_r || next.m_r);
  EXPECT_EQ(next.mission_count, 0);
}

TEST_F(CommunityTest, HeroReviewsAndVotes) {
  logIn("Rowan");
  EXPECT_EQ(refusal<AnalyticsHeroReview>("Sturdy", 1), 17);
  logIn("Rowan", seasoned);
  EXPECT_EQ(refusal<AnalyticsHeroReview>("Sturdy", 12), 24);
  // A deleted review doesn't use up the day's allowance, so the next line can review the same hero
  // at once.
  EXPECT_EQ(refusal<AnalyticsHeroReviewDelete>(ask<AnalyticsHeroReview>("Study", 1).seq), 0);
  const int rowans = ask<AnalyticsHeroReview>("Sturdy", 1).seq;
  EXPECT_EQ(refusal<AnalyticsHeroReviewRecommend>(rowans, Votes::For), 2);
  EXPECT_EQ(refusal<AnalyticsHeroLineUpReview>("Sturdy, too", LineupManager::WORLD), 0) << "one of each kind a day";
  // The wait is 24 hours rather than until midnight: after 20 hours it is already the next date,
  // yet 4 hours remain. The message contains this countdown, so it is compared here instead of
  // through refusal.
  pass(20h);
  ask<AnalyticsHeroReview>("Quick", 2);
  EXPECT_EQ(takeBoxText(), format(Lang::ERROR_MSG(162), UIDefine::COUNTDOWN_STRING(4 * 3600, false, false)));

  logIn("Bea", seasoned);
  // The likes are read before Bea votes. They serve as the baseline for checking that her vote
  // disappears with her account.
  const int beas = ask<AnalyticsHeroReview>("Slow, though", 1).seq, likes = ask<AnalyticsHeroReviewInfo>(rowans).like;
  EXPECT_GT(likes, 0) << "rivals have read it by now";
  EXPECT_EQ(refusal<AnalyticsHeroReviewRecommend>(rowans, Votes::For), 0);
  EXPECT_EQ(refusal<AnalyticsHeroReviewDelete>(rowans), 2);
  const auto newest = ask<AnalyticsHeroReviewList>(1, Votes::CommentSort::New, 1);
  EXPECT_EQ(newest.list.at(0).seq, rowans) << "one's own stands apart";
  EXPECT_EQ(newest.list.at(0).recommend, Votes::For);
  EXPECT_EQ(newest.mine.value().seq, beas);
  EXPECT_FALSE(ask<AnalyticsHeroReviewList>(2, Votes::CommentSort::New, 1).mine);
  EXPECT_EQ(ask<AnalyticsHeroTopRecommend>(1).msg,
            ask<AnalyticsHeroReviewList>(1, Votes::CommentSort::Recommend, 1).list.at(0).msg);

  EXPECT_TRUE(ask<InitAccount>().IsSucceed());
  logIn("Bea");
  EXPECT_TRUE(ask<AnalyticsHeroReviewMyList>(BookOwnReviews::SortKind::Date, 1).list.empty()) << "this is another Bea";
  EXPECT_EQ(ask<AnalyticsHeroReviewInfo>(rowans).like, likes);
  logIn("Bea", seasoned);
  // Numbers of deleted reviews aren't given out again, so an old number can't lead to a different
  // review.
  EXPECT_GT(ask<AnalyticsHeroReview>("New here", 2).seq, beas) << "somebody may have scanned the one that is gone";
  pass(24h);
  EXPECT_TRUE(ask<AnalyticsHeroReview>("Still here", 2).IsSucceed());
  EXPECT_EQ(ask<AnalyticsHeroReviewMyList>(BookOwnReviews::SortKind::Date, 1).list.size(), 1u) << "it is replaced";
  pass(24h);
  const int disliked = ask<AnalyticsHeroReview>("Loud", 3).seq;
  logIn("Rowan");
  EXPECT_EQ(refusal<AnalyticsHeroReviewRecommend>(disliked, Votes::Against), 0);
  logIn("Bea");
  EXPECT_NE(ask<AnalyticsHeroReviewMyList>(BookOwnReviews::SortKind::Recommend, 1).list.at(0).seq, disliked);
  EXPECT_EQ(ask<AnalyticsHeroReviewMyList>(BookOwnReviews::SortKind::NotRecommend, 1).list.at(0).seq, disliked);
}

TEST_F(CommunityTest, LineupReviewsIgnoreOrder) {
  constexpr int beyondRivals = 9;  // a league grade that no rival has
  logIn("Rowan", [](Account& account) {
    seasoned(account);
    // The order is deliberately unsorted. The review's details keep it, with hero 5 first, while
    // lookups and the player's own list treat the line-up as the sorted set 1,2,3,5,7.
    account.l_league = {5, 3, 1, 2, 7};
    for (const int hero : account.l_league)
      account.tallies.push_back({hero, LineupManager::LEAGUE, 4, hero == 3 ? 4 : 1, beyondRivals});
    account.tallies.push_back({9, LineupManager::LEAGUE, 4, 4, beyondRivals});  // this hero has left the line-up
  });
  const int seq = ask<AnalyticsHeroLineUpReview>("A good start", LineupManager::LEAGUE).seq;
  EXPECT_EQ(ask<AnalyticsHeroLineUpReviewInfo>(seq).hero_info.at(0).id, 5);
  EXPECT_EQ(ask<AnalyticsHeroLineUpTopRecommend>("7,5,1,2,3").msg, "A good start");
  EXPECT_EQ(ask<AnalyticsHeroLineUpReviewMyList>(BookOwnReviews::SortKind::Date, 1).list.at(0).line_up, "1,2,3,5,7");

  using View = BookStatistics;
  // Only Rowan has tallies in this grade, so the rate follows from his alone: 1 + 4 + 1 + 1 + 1 =
  // 8 wins in 5 * 4 = 20 battles, or 40 percent. Counting hero 9 as well would give 12 of 24, or
  // 50.
  EXPECT_EQ(
      ask<AnalyticsHeroLineUpRankList>(View::SortKind::Vote, beyondRivals, 0, View::Kind::League).list.at(0).win_rate,
      40);
  EXPECT_EQ(ask<AnalyticsHeroRankList>(View::SortKind::WinRate, beyondRivals, 0, View::Kind::League).list.at(0).hero_id,
            3);
  EXPECT_TRUE(ask<AnalyticsHeroRankList>(View::SortKind::Vote, beyondRivals + 1, 0, View::Kind::League).list.empty());
  EXPECT_EQ(refusal<AnalyticsHeroLineUpReviewDelete>(seq), 0);
  EXPECT_FALSE(ask<AnalyticsHeroLineUpReviewList>(1, Votes::CommentSort::New, "1,2,3,5,7").mine);
}

TEST_F(CommunityTest, InquiriesArePagedAndPrivate) {
  logIn("Rowan");
  for (int i = 1; i <= 11; ++i) {
    ask<CustomerWrite>(format("Blot {0}", i), "On page 3", QuestionDefine::QuestionSort::Bug, "Desk", "Linux",
                       "27-03-01 09:05:00", std::vector<std::string>());
    EXPECT_EQ(takeBoxText(), Lang::MSG("QUESTION_COMPLETE"));
  }
  // Pages hold ten inquiries with the newest first, so the eleventh place, alone on page 2,
  // belongs to the oldest.
  const CustomerList last = ask<CustomerList>(2);
  EXPECT_EQ(last.max_page, 2);
  ASSERT_EQ(last.list.size(), 1u);
  EXPECT_EQ(last.list[0].subject, "Blot 1");
  EXPECT_EQ(ask<CustomerContent>(last.list[0].seq).run_time, "27-03-01 09:05:00");
  logIn("Bea");
  // Knowing the number of an inquiry isn't enough to read it: another player is refused.
  EXPECT_EQ(refusal<CustomerContent>(last.list[0].seq), 7);
}
