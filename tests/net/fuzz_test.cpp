// Sends the client random replies, frames and files, as a faulty server could. The client must not crash, no handler
// may fail, and none may take long or much memory. A normal test run tries the same few inputs each time. This
// command goes on for 120 seconds with each kind of input:
//   FUZZ_SECONDS=120 FUZZ_SEED=7 ./test 'Fuzz*'
#include <cstdlib>

#include "app/game_end.h"
#include "app/start/game_start_manager.h"
#include "battle/commands/battle_log_message.h"
#include "community/book/book_view.h"
#include "community/book/review_requests.h"
#include "community/chat/chat_messages.h"
#include "community/chat/chatting_popup_manager.h"
#include "community/chat/loot_words.h"
#include "community/clan/clan_data.h"
#include "community/clan/clan_info_view.h"
#include "community/clan/clan_requests.h"
#include "community/support/customer_requests.h"
#include "community/support/question_detail_view.h"
#include "core/base/compress_util.h"
#include "core/base/deployment.h"
#include "core/sound/sound_manager.h"
#include "core/tables/missing_text.h"
#include "core/ui/popup_panel.h"
#include "data/player/hero_requests.h"
#include "data/player/lineup_requests.h"
#include "engine/ui/button.h"
#include "events/event_requests.h"
#include "fuzzer.h"
#include "heroes/lineup/hero_lineup_controller.h"
#include "input_limits.h"
#include "lobby/lobby_requests.h"
#include "lobby/ui_view_manager.h"
#include "login/account_requests.h"
#include "login/sign_in_requests.h"
#include "modes/campaign/league/league_requests.h"
#include "modes/campaign/world/world_requests.h"
#include "modes/start_requests.h"
#include "modes/war_island/conquest/conquest_messages.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "net/http_compression.h"
#include "net/web_socket_handler.h"
#include "online_test.h"
#include "research/research_requests.h"
#include "shop/shop_requests.h"
#include "tutorial/tutorial_requests.h"
#include "web_server.h"

using namespace engine;
using namespace Net::WebSocket;

namespace {

int setting(const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; }

struct FuzzTest : OnlineTest {
  using Case = void (*)(FuzzTest&);

  ~FuzzTest() override { removeLogListener(listener); }

  // Runs the cases in turn, at least `rounds` times and for FUZZ_SECONDS, but stops at ten findings. Each finding is a
  // failure of the test.
  void fuzz(int rounds, const std::vector<Case>& cases) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(setting("FUZZ_SECONDS", 0));
    int round = 0;
    for (; (round < rounds || std::chrono::steady_clock::now() < end) && findings.size() < 10; ++round) {
      for (const Case attempt : cases) {
        const InputLimits limit(input);
        attempt(*this);
        for (const Ref<PopupPanel>& box : findAll<PopupPanel>()) destroy(box->object());
      }
    }
    RecordProperty("cases", round * int(cases.size()));
    for (const auto& [failure, cause] : findings) ADD_FAILURE() << failure << "\n  after " << cause;
  }

  // Sets the reply to the next request. All later requests are refused.
  void serve(const std::string& body) {
    const std::scoped_lock lock(mutex);
    next = body;
    liar.takeRequests();
  }
  void playAgainstTheLiar() {
    logIn();
    Nets::Reset();
    UIDefine::URL_GAME = UIDefine::URL_AUTH = liar.address();
  }

  template <class T>
  static void reply(FuzzTest& test) {
    test.serve(test.input = test.fuzzer.sometimesDamaged(test.fuzzer.json<T>()));
    const Ref<HttpAgent> agent = HttpAgent::NEW();
    // A quiet request that the server couldn't save is only sent again once the player has closed the message about it.
    agent->isQuiet = false;
    agent->Request<T>({}, {});
    test.awaitReplies();
  }
  template <class... T>
  static std::vector<Case> replies() {
    return {reply<T>...};
  }

  static void login(FuzzTest& test) {
    test.input = test.fuzzer.sometimesDamaged(test.fuzzer.json<TestLogin>());
    test.serve(test.fuzzer.sometimesDamaged(toJson(HttpCompression{CompressUtil::Compression(test.input)})));
    Login::Request("otp");
    test.awaitReplies();
  }

  template <class T>
  static void frame(FuzzTest& test) {
    Fuzzer& fuzzer = test.fuzzer;
    WebSocketHandler made{T::Name(), std::nullopt, std::nullopt};
    if (!fuzzer.oneIn(10)) made.C = fuzzer.sometimesDamaged(fuzzer.json<T>());
    if (fuzzer.oneIn(2)) made.E = "51";
    test.input = fuzzer.sometimesDamaged(toJson(made));
    guarded(T::Name(), [&] { WebSocketAgent::OnMessageReceived(test.input); });
    test.app->frame();
  }
  template <class... T>
  static std::vector<Case> frames() {
    return {frame<T>...};
  }

  // The payload is correctly encoded, because the client would otherwise reject it before reading its texts.
  template <class Payload>
  static void announcement(FuzzTest& test) {
    SystemChat line;
    line.kind = ChattingPopupManager::Kind(test.fuzzer.below(8));
    test.input = test.fuzzer.sometimesDamaged(test.fuzzer.json<Payload>());
    std::erase_if(test.input, [](char letter) { return std::is_same_v<Payload, std::string> && letter == '"'; });
    line.data = toBase64(test.input);
    guarded(line.Name(), [&] { WebSocketHandler{line.Name(), toJson(line), std::nullopt}.handle(); });
    test.app->frame();
  }

  // Opens the screen with random JSON as the reply to its first request, then presses its buttons, except those that
  // start a battle or a guide.
  template <View view, class T>
  static void screen(FuzzTest& test) {
    visit(test, view, ClanInfoView::BuildInitData("Readers"), test.fuzzer.json<T>());
  }
  // The clan's home, which only members can open.
  static void clanHome(FuzzTest& test) {
    ClanData::Instance()->setClanData("Readers", "Bea", false);
    screen<View::clan_main, ClanInfo>(test);
  }
  // Makes most reviews fit the page, because the others never get a row.
  static void reviews(FuzzTest& test) {
    AnalyticsHeroReviewList reply;
    if (fromJson(test.fuzzer.json<AnalyticsHeroReviewList>(), reply)) return;
    for (BookReviews::ReviewInfo& review : reply.list) {
      if (test.fuzzer.oneIn(4)) continue;
      review.hero_info = {.id = 1, .r = review.hero_info.r, .t = review.hero_info.t};
      review.wrtime = "2026-03-01 09:30:00";
    }
    visit(test, View::book, BookView::BuildInitData(1, false, 0), toJson(reply));
  }
  static void lineupReviews(FuzzTest& test) {
    visit(test, View::book, BookView::BuildInitData(1, 2, 3, 4, 5), test.fuzzer.json<AnalyticsHeroLineUpReviewList>());
  }
  template <int division, int category, class T>
  static void bookTable(FuzzTest& test) {
    const std::string data =
        BookView::BuildInitData(BookStatistics::Kind(division), BookStatistics::Category(category), 0, 0);
    visit(test, View::book, data, test.fuzzer.json<T>());
  }
  template <QuestionView::SubView page, class T>
  static void support(FuzzTest& test) {
    visit(test, View::question, "", test.fuzzer.json<T>(), [] {
      findFirst<QuestionView>()->pushView(page, QuestionDetailView::BuildInitData(QuestionView::SubView::List, 1));
    });
  }
  static void visit(FuzzTest& test, View view, const std::string& data, const std::string& answer,
                    void (*goOn)() = nullptr) {
    UIViewManager& views = *UIViewManager::Instance();
    views.GoMain();
    test.app->runFor(1);
    test.serve(test.input = answer);
    views.PushView(view, data);
    test.app->runFor(0.5f);
    if (goOn) goOn();
    test.app->runFor(0.5f);
    test.awaitReplies();
    for (const Ref<Button>& button : views.ViewList.at(std::size_t(view))->object().getAllInChildren<Button>())
      if (button && button->isUsable() && !button->object().getInParents<HeroLineupController>() &&
          !button->object().name.starts_with("SituationCo"))  // such buttons start a guide
        guarded(button->object().name, [&] { button->press(); });
    test.awaitReplies();
    test.app->runFor(1);
  }

  // Expects the start scene to show an error.
  static void versionFile(FuzzTest& test) {
    test.serve(test.input = test.fuzzer.sometimesDamaged(test.fuzzer.json<GameStartManager::Version>()));
    GameEnd::DestorySingletonAndGameStart();
    const Ref<GameStartManager> start = findFirst<GameStartManager>();
    start->ClickLangOk();
    if (!test.app->runUntil([&] { return start->popupError->active() || start->popupExitUI->active(); }))
      test.findings.try_emplace("the start scene stands still", test.input);
  }

  const TextsMayBeMissing forMadeUpErrors;
  Fuzzer fuzzer{std::uint64_t(setting("FUZZ_SEED", 1))};
  std::string input;
  std::map<std::string, std::string> findings;  // each failure with the first input that led to it
  const int listener = addLogListener([this](std::string_view text, std::string_view where, LogLevel level) {
    if (level == LogLevel::Exception) findings.try_emplace(std::string(where) + ": " + std::string(text), input);
  });

  std::mutex mutex;
  std::optional<std::string> next;
  WebServer liar{[this](const HttpServer::Request&) {
    const std::scoped_lock lock(mutex);
    return HttpServer::Response{.body = std::exchange(next, {}).value_or(R"({"E":"2"})")};
  }};
};

}  // namespace

// Many of the replies that have a handler of their own, such as `Succeed`.
TEST_F(FuzzTest, Replies) {
  engine::create("SoundManager")->add<SoundManager>();  // as every scene has one
  playAgainstTheLiar();
  fuzz(8, replies<ReqKey, GuestLogin, ClanIntroduce, ClanCreate, ClanAttendanceReward, AnalyticsHeroReview,
                  AnalyticsHeroLineUpReviewList, CustomerContent, HeroUpgrade, HeroOverclock, HeroEquipSpray, ModEquip,
                  ItemEquip, HeroExplorationStart, LeagueMain, LeagueRankList, LeagueLineup, LeagueLineupAnalysis,
                  LeagueEnd, LeagueReward, FriendlyEnd, HeroSetLineup, HeroSetFormation, HeroSetChainAttack,
                  HeroSetAllChainAttack, MessageRecvAll, NoticeList, MissionReward, ClickSchoolReward,
                  TodayHeroPurchase, BallOpen, BannerChange, ResearchReward, EventFoolsDayBox, EventFoolsDayLulu,
                  StageStart, LeagueStart, FriendlyStart, DefenceStart, SummonStart, TutorialPlay, TutorialSkip,
                  SummonInit, SummonEnd, DefenceEnd, FellowshipReward, StageEnd, StageReward, StageUpgrade,
                  StageDowngrade, StageWeeklyMissionReward, TimeUpdate>());
}

// Replies that use the data of a random login before them.
TEST_F(FuzzTest, Logins) {
  playAgainstTheLiar();
  fuzz(30, {login, reply<TimeUpdate>, reply<StageEnd>, reply<MissionReward>});
}

TEST_F(FuzzTest, Frames) {
  logIn();
  ClanData::Instance()->state = ClanData::Join;
  fuzz(
      20,
      frames<NormalConnect, NormalChat, NormalChatReport, SystemChat, BattleLog, Connect, ClanChat, ClanMacroChat,
             ClanEventChat, ExitMember, ConquestLogin, ConquestCreate, ConquestJoin, ConquestInvite, ConquestInviteJoin,
             ConquestReady, ConquestSecret, ConquestMandate, ConquestExile, ConquestExit, ConquestGame, ConquestBattle,
             ConquestBattleEnd, ConquestActionPoint, ConquestResult, ConquestMacroChat>());
}

TEST_F(FuzzTest, ClanScreens) {
  playAgainstTheLiar();
  ClanData::Instance()->chatAddress.clear();
  loadScene("UIFlow");
  fuzz(8, {screen<View::clan_guest, ClanList>, screen<View::clan_info, ClanIntroduce>, clanHome});
}

TEST_F(FuzzTest, BookAndSupport) {
  playAgainstTheLiar();
  loadScene("UIFlow");
  using Sub = QuestionView::SubView;
  fuzz(4, {reviews, lineupReviews, bookTable<1, 0, AnalyticsHeroRankList>, bookTable<2, 1, AnalyticsHeroLineUpRankList>,
           bookTable<7, 0, AnalyticsHeroReviewMyList>, support<Sub::List, CustomerList>,
           support<Sub::Detail, CustomerContent>});
}

TEST_F(FuzzTest, OpenChats) {
  logIn("Rowan", prepared::regular());
  ASSERT_TRUE(ask<ClanJoin>(1).IsSucceed());
  logIn("Rowan");
  loadScene("UIFlow");
  UIViewManager::Instance()->PushView(View::clan_main);
  ChattingPopupManager::Instance()->ReloadChattingPanel();
  ChattingPopupManager::Instance()->OnChattingPanel();
  std::vector<Case> cases =
      frames<NormalConnect, NormalChat, Connect, ClanChat, ClanMacroChat, ClanEventChat, ExitMember>();
  cases.insert(cases.end(),
               {announcement<LootingData>, announcement<ChattingPopupManager::UpgradeData>, announcement<std::string>});
  fuzz(30, cases);
}

TEST_F(FuzzTest, VersionFiles) {
  const Deployment before = deployment();
  deployment().patchServer = liar.address();
  fuzz(6, {versionFile});
  deployment() = before;
}
