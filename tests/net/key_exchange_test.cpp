// Encrypted requests, from the client to the server.
#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "engine/scene/world.h"
#include "game_test.h"
#include "net/req_key.h"
#include "server/game_server.h"
#include "web_server.h"

using namespace engine;

namespace {

// This request is defined here with both its ends: `Request` encrypts the whole struct into the
// form field "bin", and the answer set in the fixture decrypts it and echoes it in `heard`. So a
// right echo proves that both ends hold the same key.
struct Vault : ServerRequest<Vault> {
  struct BinParameters {
    std::string word;
    int number = 0;
    FIELDS(word, (number, "auto"))
  };
  std::string heard;
  FIELDS_WITH(HttpHandler, heard)

  static void Request(const BinParameters& secret, const Callback& callback) {
    Post({{"bin", ReqKey::Encrypt(secret)}}, callback);
  }
};

struct KeyExchangeTest : GameTest {
  GameServer game{*folderSource((folders().content / "packages/tables").string()),
                  folderSource((folders().content / "packages/battle").string()), folder.path / "server"};
  std::string damage;  // if set, sent in place of the server's replies
  // The lambda uses `game` and `damage`, so both are declared before the server and outlive it.
  // The game handles a request even if its reply's body is then replaced.
  WebServer server{[this](const auto& request) {
    HttpServer::Response response = game(request);
    if (!damage.empty()) response.body = damage;
    return response;
  }};

  KeyExchangeTest() {
    Lang::Instance()->init();
    game.answer<Vault>([](const GameServer::Call& call, Vault& reply) {
      const Vault::BinParameters secret = call.bin<Vault::BinParameters>();
      reply.heard = secret.word + std::to_string(secret.number);
    });
    UIDefine::GAME_SERVER_URL = server.address();
    UIDefine::SET_SERVER_URL("");
    HttpAgent::INIT_TIME_CHECK();
  }
  // Session, key and URLs are static and would otherwise leak into the next test.
  ~KeyExchangeTest() override {
    HttpAgent::SESSION.clear();
    ReqKey::AuthKey.clear();
    UIDefine::GAME_SERVER_URL.clear();
    UIDefine::SET_SERVER_URL("");
  }

  // Asks twice before a frame runs. A success of the first request adds 1 and any answer to the
  // second adds 10: 1 means that the second was dropped, 0 that the first failed too, 11 that both
  // were sent.
  int exchange() {
    int answers = 0;
    ReqKey::Request("1a2b3c", [&](const ReqKey& reply) { answers += reply.IsSucceed(); });
    ReqKey::Request("1a2b3c", [&](const ReqKey&) { answers += 10; });
    app->frame();
    return answers;
  }
  // Joins echo and error code, so one comparison covers both: "마렌7" on success, "2" or "6" on a
  // refusal.
  std::string ask() {
    std::string heard;
    Vault::Request({"마렌", 7}, [&](const Vault& reply) { heard = reply.heard + reply.E.value_or(""); });
    app->frame();
    return heard;
  }
};

}  // namespace

TEST_F(KeyExchangeTest, EncryptedRequestNeedsSessionKey) {
  EXPECT_THROW(ReqKey::Encrypt(Vault::BinParameters{}), std::logic_error);
  EXPECT_EQ(exchange(), 1) << "a double tap asks once";
  EXPECT_EQ(ReqKey::AuthKey.size(), 32u);
  const http::Fields asked = server.takeRequests().front().form;
  EXPECT_EQ(http::find(asked, "modulus")->size(), 128u);

  EXPECT_EQ(ask(), "마렌7");

  const std::string first = ReqKey::AuthKey;
  EXPECT_EQ(exchange(), 1) << "the reply allows the next exchange at once";
  EXPECT_NE(ReqKey::AuthKey, first);
  EXPECT_EQ(ask(), "마렌7");
  ReqKey::AuthKey = first;
  EXPECT_EQ(ask(), "2");
  // The outdated key is still set, yet the code changes from 2 to 6: the session is looked up
  // before anything is decrypted.
  HttpAgent::SESSION.clear();
  EXPECT_EQ(ask(), "6") << "the server doesn't know us";
  EXPECT_EQ(log.count(first), 0);
}

TEST_F(KeyExchangeTest, FailedExchangeKeepsOldKey) {
  exchange();
  const std::string key = ReqKey::AuthKey;
  // A successful exchange sets the number to 0, so it must differ from 0 here to show that a
  // failed one leaves it alone.
  HttpAgent::INC_PACKET_NUMBER();
  const int packet = HttpAgent::GET_PACKET_NUMBER();
  // The first one is encrypted for another key.
  const std::string answers[] = {R"({"bin":")" + std::string(128, '1') + R"(","s_id":"00"})",
                                 R"({"bin":"00","s_id":"00"})", "{}", "no JSON"};
  for (const std::string& answer : answers) {
    damage = answer;
    EXPECT_EQ(exchange(), 0) << answer;
    HttpAgent::INIT_TIME_CHECK();
    EXPECT_TRUE(findObject("PopupPanelMsg(Clone)")) << answer;
    // Otherwise the next round would find this box and pass without one of its own.
    destroy(findObject("PopupPanelMsg(Clone)"));
  }
  EXPECT_EQ(ReqKey::AuthKey, key);
  EXPECT_EQ(HttpAgent::GET_PACKET_NUMBER(), packet);
}

TEST_F(KeyExchangeTest, PacketNumbersCountUp) {
  HttpAgent::SET_PACKET_NUMBER(7);
  std::vector<int> sent;
  for (int i = 0; i < 3; ++i) {
    sent.push_back(HttpAgent::GET_PACKET_NUMBER());
    HttpAgent::INC_PACKET_NUMBER();
  }
  // 7 is the step, not the first number: setting it starts the count at 0, and the exchange below
  // brings it back there from 21.
  EXPECT_EQ(sent, (std::vector{0, 7, 14}));
  exchange();
  EXPECT_EQ(HttpAgent::GET_PACKET_NUMBER(), 0);
}
