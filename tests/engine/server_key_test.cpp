#include "engine/net/server_key.h"

#include <gtest/gtest.h>

#include "engine/base/bytes.h"
#include "engine/net/address.h"
#include "engine/net/connection_limiter.h"
#include "net_fixture.h"

using namespace engine;
using namespace std::chrono_literals;

TEST(ServerKey, ParsesHandCopiedKeys) {
  const std::string privateKey = makePrivateKey(), key = keyOf(privateKey);
  EXPECT_EQ(readServerKey(key), key);
  EXPECT_EQ(keyOf(privateKey), key);
  EXPECT_NE(keyOf(makePrivateKey()), key);
  EXPECT_EQ(readServerKey("OIL0000000000000000000000Z"), "0110000000000000000000000z");
  for (const char* wrong : {"", "0110000000000000000000000", "u110000000000000000000000z", "ZQ/Android"})
    EXPECT_FALSE(readServerKey(wrong)) << wrong;
  EXPECT_THROW(keyOf(privateKey.substr(60)), std::exception);
}

// A web server with a private key, which also accepts connections from other machines, and its clients.
struct EncryptedServerTest : NetTest {
  const std::string privateKey = makePrivateKey();
  int answered = 0;
  HttpServer friends{[this](const auto&) { return ++answered, HttpServer::Response{.body = "welcome"}; }, 0,
                     privateKey};
  const std::string place = "127.0.0.1:" + std::to_string(friends.port());

  ~EncryptedServerTest() override { expectedKeys().clear(); }

  http::Request ask(const std::string& url) {
    const http::Request request = http::get(url);
    until([&] { return friends.poll(), request.done(); });
    return request;
  }
};

TEST_F(EncryptedServerTest, AdmitsClientsThatKnowItsKey) {
  const std::string url = "https://" + place + "/";
  const http::Request withoutKey = ask(url);
  EXPECT_TRUE(withoutKey.failed() && withoutKey.isReached());
  expectedKeys()[place] = keyOf(makePrivateKey());
  const http::Request withAnother = ask(url);
  EXPECT_TRUE(withAnother.failed() && withAnother.isReached() && withAnother.isKeyRefused()) << withAnother.error();
  EXPECT_EQ(answered, 0);

  expectedKeys()[place] = keyOf(privateKey);
  EXPECT_EQ(ask(url).body(), "welcome");
  EXPECT_EQ(ask("http://" + place + "/").body(), "welcome") << "a reverse proxy on this machine needs no encryption";
  EXPECT_FALSE(ask("http://127.0.0.1:1/").isReached());
}

// A connection can break at any time during the handshake.
TEST_F(EncryptedServerTest, BrokenConnectionsAreNoAnswer) {
  expectedKeys()[peer.address] = keyOf(privateKey);
  const std::pair<std::string, bool> answers[] = {{"", false},
                                                  {*fromHex("160303007d0200"), false},
                                                  {"SSH-2.0-Server\r\n", true},
                                                  {"HTTP/1.1 400 Bad\r\n\r\n", true}};
  for (const auto& [answer, isReached] : answers) {
    const http::Request request = http::get("https://" + peer.address + "/");
    peer.received.clear();
    until([&] { return !peer.received.empty(); });
    peer.write(answer);
    peer.closeConnection();
    until([&] { return request.done(); });
    EXPECT_EQ(request.isReached(), isReached) << request.error();
    EXPECT_TRUE(request.failed() && !request.isKeyRefused());
  }
}

// At a mistyped address, any program may answer.
TEST_F(EncryptedServerTest, ClientsRefuseServersWithoutTheirKey) {
  expectedKeys()[peer.address] = keyOf(privateKey);
  const std::string hello = "0200002d0303" + std::string(64, '0') + "00c02b000005ff01000100";
  const std::string kind = "300306012a", day = "170d3730303130313030303030305a", noBits = "030100";
  const std::string certificate =  // its key is of an unknown kind
      "30403036020101" + kind + "3000301e" + day + day + "30003008" + kind + noBits + kind + noBits;
  const http::Request request = http::get("https://" + peer.address + "/");
  until([&] { return !peer.received.empty(); });
  peer.write(*fromHex("160303007d" + hello + "0b000048000045000042" + certificate));
  until([&] { return request.done(); });
  EXPECT_TRUE(request.failed() && request.isReached());
  EXPECT_FALSE(request.isKeyRefused());

  const std::string plain = this->url("/").substr(7), place = plain.substr(0, plain.size() - 1);
  expectedKeys()[place] = keyOf(privateKey);
  const http::Request unencrypted = ask("https://" + plain);
  EXPECT_TRUE(unencrypted.failed() && unencrypted.isReached());
  EXPECT_FALSE(unencrypted.isKeyRefused());
}

TEST_F(EncryptedServerTest, RedirectsLeadOnlyToEncryptedServers) {
  handler = [](const auto& request) {
    return HttpServer::Response{.status = 302, .headers = {{"Location", request.query.at(0).second}}};
  };
  expectedKeys()["127.0.0.1:" + std::to_string(server.port())] = keyOf(privateKey);
  EXPECT_EQ(ask(url("/?to=https://" + place + "/")).body(), "welcome");
  for (const std::string& to : {"http://" + peer.address + "/", std::string("file:///etc/hostname")})
    EXPECT_TRUE(ask(url("/?to=" + to)).failed()) << to;
  EXPECT_EQ(peer.received, "");
}

TEST_F(EncryptedServerTest, EncryptedWebSocket) {
  std::string heard;
  friends.acceptSockets("/chat", [](WebSocket& socket, const auto&) {
    socket.onText = [&socket](std::string_view text) { socket.send("you said " + std::string(text)); };
  });
  WebSocket socket("wss://" + place + "/chat");
  socket.onOpen = [&] { socket.send(std::string(100'000, 'a')); };
  socket.onText = [&](std::string_view text) { heard = text; };
  std::string error;
  socket.onError = [&](const std::string& what) { error = what; };
  socket.open();
  until([&] { return friends.poll(), socket.isClosed(); });
  EXPECT_NE(error, "") << "nobody has said who it is";

  expectedKeys()[place] = keyOf(privateKey);
  socket.open();
  until([&] { return friends.poll(), !heard.empty(); });
  EXPECT_EQ(heard.size(), 100'009u);
  socket.close();
  until([&] { return friends.poll(), socket.isClosed(); });
}

TEST(ConnectionLimiter, ClosesUnadmittedConnectionsFirst) {
  boost::asio::io_context context;
  ConnectionLimiter limiter(3);
  std::list<boost::asio::ip::tcp::socket> sockets;
  std::list<ConnectionLimiter::Connection> connections;
  const auto connect = [&]() -> ConnectionLimiter::Connection& {
    return connections.emplace_back(limiter, sockets.emplace_back(context, boost::asio::ip::tcp::v4()));
  };
  const auto open = [&] {
    std::string all;
    for (const auto& socket : sockets) all += socket.is_open() ? 'o' : '-';
    return all;
  };
  ConnectionLimiter::Connection& first = connect();
  first.admit();
  connect().admit();
  connect();
  connect();
  EXPECT_EQ(open(), "oo-o");
  connections.back().admit();
  first.restartTimeout();
  connect();
  EXPECT_EQ(open(), "o--oo") << "the second was idle for longest";
  connections.pop_back();
  connect();
  EXPECT_EQ(open(), "o--ooo");
}
