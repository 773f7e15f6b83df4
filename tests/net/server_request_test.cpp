#include <condition_variable>

#include "app/game_end.h"
#include "core/base/compress_util.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "engine/base/date.h"
#include "engine/data/json.h"
#include "engine/net/network_faults.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "engine/ui/text.h"
#include "game_test.h"
#include "net/http_compression.h"
#include "net/http_wating.h"
#include "net/server_clock.h"
#include "net/server_request.h"
#include "web_server.h"

using namespace engine;

namespace {

std::string events;  // what handlers and callbacks did, in their order

struct Smith : ServerRequest<Smith> {
  static constexpr bool isQuiet = true;
  int gold = 0;
  FIELDS_WITH(HttpHandler, gold)

  static void Request(int hero, const Callback& callback = {}) { Post({{"hero", hero}, {"say", "a b&c"}}, callback); }
  void Succeed() override {
    if (gold < 0) throw std::runtime_error("a debt");
    events += "succeeded ";
  }
  void Failed() override { events += "failed "; }
};

struct Rare : ServerRequest<Rare> {
  static constexpr double minInterval = 5;

  static void Request() {
    Post(
        {}, [](const Rare&) { events += "answered "; }, {},
        [](float elapsed) { events += std::to_string(int(elapsed)) + "s "; });
  }
};

// A request whose reply only matters to the current scene.
struct Sight : ReadRequest<Sight> {
  static void Request() {
    Post({}, [](const Sight&) { events += "seen "; });
  }
};

struct Entrance : ServerRequest<Entrance> {
  std::string nickname;
  FIELDS_WITH(HttpHandler, nickname)

  void Succeed() override { events += "welcome " + nickname + " "; }
  void Failed() override { events += "refused " + *E + " "; }
};

struct ServerRequestTest : GameTest {
  HttpServer::Response response;
  WebServer server{[this](const auto&) { return response; }};

  ServerRequestTest() {
    events.clear();
    Lang::Instance()->init();
    UIDefine::GAME_SERVER_URL = server.address();
    UIDefine::SET_SERVER_URL("");
    HttpAgent::INIT_TIME_CHECK();
  }
  ~ServerRequestTest() override {
    HttpAgent::SESSION.clear();
    UIDefine::GAME_SERVER_URL.clear();
    UIDefine::SET_SERVER_URL("");
    setWallClock({});
  }

  static Smith::Callback tell() {
    return [](const Smith& reply) { events += "gold " + std::to_string(reply.gold) + " "; };
  }
  // Returns the text of the open message box; empty if there is none.
  static std::string box() {
    const GameObject open = findObject("PopupPanelMsg(Clone)");
    const GameObject text = open ? open->findByName("Desc") : nullptr;
    return text ? text->get<Text>()->text() : "";
  }
  static bool anyAgent() { return bool(findObject("HttpAgent")); }
  // Sends a request that gets this reply. Returns what the handlers and callbacks did.
  std::string outcomeOf(const std::string& body, int status = 200) {
    response = {.status = status, .body = body};
    events.clear();
    Smith::Request(3, tell());
    app->frame();
    EXPECT_FALSE(anyAgent()) << body;
    return events;
  }
};

}  // namespace

TEST_F(ServerRequestTest, HandlerRunsBeforeCallback) {
  EXPECT_EQ(outcomeOf(R"({"gold":7,"later":1})"), "succeeded gold 7 ");
  EXPECT_EQ(outcomeOf(R"({"E":"0","gold":7})"), "succeeded gold 7 ");
  EXPECT_EQ(outcomeOf(""), "succeeded gold 0 ");
  EXPECT_EQ(outcomeOf(R"({"E":"12","gold":7})"), "failed gold 7 ");
  EXPECT_EQ(outcomeOf(R"({"E":""})"), "failed gold 0 ");
  EXPECT_EQ(outcomeOf(R"({"gold":-1})"), "") << "whoever fails is told in the log, and nothing is left behind";
  EXPECT_EQ(log.count("a debt"), 1);
  EXPECT_EQ(box(), "");

  const HttpServer::Request sent = server.takeRequests().front();
  EXPECT_EQ(sent.path, "/Game/Smith");
  EXPECT_EQ(sent.form, (http::Fields{{"hero", "3"}, {"say", "a b&c"}}));
}

TEST_F(ServerRequestTest, BrokenRepliesShowAnError) {
  for (const auto& [body, status] : std::initializer_list<std::pair<std::string, int>>{
           {"<html>", 200}, {R"({"gold":"my secret"})", 200}, {"[]", 200}, {"", 404}, {R"({"gold":7})", 500}}) {
    EXPECT_EQ(outcomeOf(body, status), "") << body;
    EXPECT_EQ(box(), Lang::MSG("ERROR_6")) << body;
    destroy(findObject("PopupPanelMsg(Clone)"));
  }
  EXPECT_EQ(log.count("Smith: unreadable reply: gold"), 1);
  EXPECT_EQ(log.count("secret"), 0);
}

TEST_F(ServerRequestTest, ServerCanEndGame) {
  EXPECT_EQ(outcomeOf(R"({"E":"999"})"), "gold 0 ");
  EXPECT_EQ(box(), Lang::ERROR_MSG(999));
  destroy(findObject("PopupPanelMsg(Clone)"));
  EXPECT_EQ(outcomeOf(R"({"E":"6","S":["a","Repairs"],"CON":["b"]})"), "gold 0 ");
  EXPECT_EQ(box(), "") << "the operators' word counts more";
  EXPECT_TRUE(findObject("PopupPanelGM(Clone)"));
  destroy(findObject("PopupPanelGM(Clone)"));

  EXPECT_EQ(outcomeOf(R"({"E":"6"})"), "gold 0 ");
  app->runFor(0.5f);
  ASSERT_EQ(press("PopupPanelMsg(Clone)/Frame/Box/Body/Buttons/OkButton"), "");
  app->runFor(0.5f);
  EXPECT_EQ(activeSceneName(), "GameStart");
}

TEST_F(ServerRequestTest, EndOfGameIsShownOnce) {
  for (const char* body : {R"({"E":"999"})", R"({"E":"999"})", R"({"S":["a"],"CON":["b"]})", R"({"E":"6"})", "<html>"})
    outcomeOf(body);
  http::setNetworkFaults([](const std::string&) { return http::NetworkFault{.isDue = [] { return false; }}; });
  Smith::Request(3, tell());
  app->runFor(11);
  http::setNetworkFaults({});
  EXPECT_EQ(findAll<PopupPanel>().size(), 1u);
  EXPECT_EQ(box(), Lang::ERROR_MSG(999));
}

TEST_F(ServerRequestTest, LateReplySurvivesSceneChange) {
  std::mutex mutex;
  std::condition_variable released;
  bool release = false;
  app.reset();
  app = std::make_unique<App>(AppOptions{.patience = std::chrono::milliseconds(1)});
  Lang::Instance()->init();
  WebServer slow([&](const auto&) {
    std::unique_lock lock(mutex);
    released.wait(lock, [&] { return release; });
    return HttpServer::Response{.body = R"({"gold":1})"};
  });
  // With a `patience` this short, the app's virtual time goes on while a request is pending, on a busy machine by a
  // lot. So this waits for the reply in real time, and then runs one frame.
  const auto awaitReply = [this] {
    http::wait(std::chrono::seconds(20));
    app->frame();
  };
  UIDefine::URL_GAME = slow.address();
  Smith::Request(1, tell());
  Sight::Request();
  UIDefine::URL_GAME = server.address();
  response.body = R"({"gold":2})";
  Smith::Request(2, tell());
  awaitReply();
  EXPECT_EQ(events, "succeeded gold 2 ");

  app->runFor(1.8f);
  EXPECT_FALSE(findFirst<HttpWating>());
  app->runFor(0.5f);
  EXPECT_TRUE(findFirst<HttpWating>());
  EXPECT_EQ(box(), "");
  app->runFor(8);
  EXPECT_EQ(findAll<PopupMessage>().size(), 1u) << "for both requests";
  EXPECT_EQ(box(), Lang::MSG("NetworkError"));

  ASSERT_TRUE(loadScene("Gallery"));
  EXPECT_EQ(events, "succeeded gold 2 ");
  EXPECT_TRUE(findFirst<HttpWating>());
  {
    const std::scoped_lock lock(mutex);
    release = true;
  }
  released.notify_all();
  awaitReply();
  EXPECT_TRUE(app->runUntil([] { return !findFirst<HttpWating>(); }));
  EXPECT_EQ(events, "succeeded gold 2 succeeded gold 1 ") << "what was only to be seen goes with its scene";
}

TEST_F(ServerRequestTest, LateReplyClosesErrorBox) {
  http::setNetworkFaults([](const std::string&) {
    return http::NetworkFault{.isDue = [due = gameClock().realTime + 12] { return gameClock().realTime >= due; }};
  });
  response.body = R"({"gold":7})";
  Smith::Request(3, tell());
  app->runFor(11);
  EXPECT_EQ(events + box(), Lang::MSG("NetworkError"));
  app->runFor(2);
  EXPECT_EQ(events + box(), "succeeded gold 7 ");
  http::setNetworkFaults({});
}

TEST_F(ServerRequestTest, CircleLeavesQuestionsReadable) {
  http::setNetworkFaults([](const std::string&) { return http::NetworkFault{.isDue = [] { return false; }}; });
  Smith::Request(3);
  app->runFor(3);
  const Rectangle& circle = findFirst<HttpWating>()->CircleImage->rectangle();
  const Ref<PopupMessage> question = PopupMessage::RESOURCE_GOLD(500, {}, "Buy it?", "");
  app->runFor(1);
  const Rectangle& box = *question->PopupPanelRootAni->object().rectangle();
  EXPECT_GT(circle.corners()[0].y, box.corners()[1].y);
  http::setNetworkFaults({});
}

TEST_F(ServerRequestTest, RepeatedRequestIsThrottled) {
  double now = 1'600'000'000;
  setWallClock([&] { return Date::fromUnix(now); });
  const auto ask = [&](double later) {
    now += later;
    events.clear();
    Rare::Request();
    app->frame();
    return events;
  };
  EXPECT_EQ(ask(0), "answered ") << "an empty reply is enough where nothing is expected";
  EXPECT_EQ(ask(3), "3s ");
  EXPECT_EQ(ask(2), "answered ");
  EXPECT_EQ(ask(-1000), "answered ") << "the clock was set back";
  HttpAgent::TIME_CHECK_CLEAR<Smith>();
  EXPECT_EQ(ask(0), "0s ");
  HttpAgent::TIME_CHECK_CLEAR<Rare>();
  EXPECT_EQ(ask(0), "answered ");
  HttpAgent::TIME_CHECK_CLEAR<Rare>();
  response.body = R"({"E":"2"})";
  for (int i = 0; i < 2; ++i) EXPECT_EQ(ask(1), "answered ") << "a refusal holds for no time";
  EXPECT_EQ(server.takeRequests().front().form, (http::Fields{{"t", "1"}}));
}

TEST_F(ServerRequestTest, LoginSetsSessionCookie) {
  const auto enter = [&](const std::string& zip) {
    events.clear();
    response.body = toJson(HttpCompression{zip});
    HttpAgent::NEW()->Login<Entrance>({{"otp", "1234"}});
    app->frame();
    return events;
  };
  response.headers = {{"Set-Cookie", "a=1; Path=/"}, {"Set-Cookie", "b=2; Path=/"}};
  EXPECT_EQ(enter(CompressUtil::Compression(R"({"E":"6"})")), "refused 6 ");
  EXPECT_EQ(HttpAgent::SESSION.size(), 0u);
  EXPECT_EQ(enter(CompressUtil::Compression(R"({"nickname":"마렌"})")), "welcome 마렌 ");
  EXPECT_EQ(HttpAgent::SESSION["Cookie"], "a=1; b=2; Path=/");
  EXPECT_EQ(box(), "");
  EXPECT_EQ(enter("damaged"), "");
  EXPECT_EQ(box(), Lang::MSG("NetworkError"));

  const std::vector<HttpServer::Request> sent = server.takeRequests();
  EXPECT_EQ(sent[0].path, "/Game/Login");
  EXPECT_EQ(sent[0].form[1].first, "machine_id");
  EXPECT_EQ(http::findHeader(sent[2].headers, "Cookie"), "a=1; b=2; Path=/");
}

TEST_F(ServerRequestTest, WrongDeviceClockFollowsServer) {
  const auto deviceTime = [] { return double(std::time(nullptr)); };
  const auto hear = [&](double ahead) {
    response.headers = {{server_clock::header, std::to_string(std::int64_t(deviceTime() + ahead))}};
    Smith::Request(3);
    app->frame();
    return Date::utcNow().toUnix() - deviceTime();
  };
  server_clock::follow();
  EXPECT_NEAR(hear(5 * 3600), 5 * 3600, 60);
  EXPECT_NEAR(hear(-5 * 3600), -5 * 3600, 60);
  EXPECT_NEAR(hear(0), 0, 60) << "somebody has set it right";
}

TEST_F(ServerRequestTest, ServersClockOnlyStandsStillForMinutes) {
  static double system;
  server_clock::run([] { return system; });
  const std::pair<double, double> readings[] = {
      {1e9, 1e9}, {1e9 - 3, 1e9}, {1e9 + 1, 1e9 + 1}, {1e9 - 3600, 1e9 - 3600}};
  for (const auto& [shown, expected] : readings) {
    system = shown;
    EXPECT_EQ(Date::utcNow().toUnix(), expected);
  }
}
