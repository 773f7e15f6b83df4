#include "engine/net/server_key.h"

#include <gtest/gtest.h>

#include "engine/base/bytes.h"
#include "engine/net/address.h"
#include "engine/net/crowd.h"
#include "engine/net/encryption.h"
#include "net_fixture.h"

using namespace engine;
using namespace std::chrono_literals;

TEST(ServerKey, SurvivesBeingCopiedByHand) {
  const std::string privateKey = makePrivateKey(), key = keyOf(privateKey);
  EXPECT_EQ(readServerKey(key), key);
  EXPECT_EQ(keyOf(privateKey), key);
  EXPECT_NE(keyOf(makePrivateKey()), key);
  EXPECT_EQ(readServerKey("OIL0000000000000000000000Z"), "0110000000000000000000000z");
  for (const char* wrong : {"", "0110000000000000000000000", "u110000000000000000000000z", "ZQ/Android"})
    EXPECT_FALSE(readServerKey(wrong)) << wrong;
  EXPECT_THROW(keyOf(privateKey.substr(60)), std::exception);
}

TEST(ServerKey, IsNotAgreedOnByMuchReckoning) {
  using Context = std::unique_ptr<SSL_CTX, Release<SSL_CTX_free>>;
  using Side = std::unique_ptr<SSL, Release<SSL_free>>;
  const Context forServer(SSL_CTX_new(TLS_server_method())), forClient(SSL_CTX_new(TLS_client_method()));
  holdKey(forServer.get(), makePrivateKey());
  const auto agreesBy = [&](const char* way) {
    const Side server(SSL_new(forServer.get())), client(SSL_new(forClient.get()));
    EXPECT_EQ(SSL_set1_groups_list(client.get(), way), 1) << way;
    BIO *here = nullptr, *there = nullptr;
    BIO_new_bio_pair(&here, 0, &there, 0);
    SSL_set_bio(server.get(), here, here);
    SSL_set_bio(client.get(), there, there);
    for (int i = 0; i < 5; ++i) SSL_connect(client.get()), SSL_accept(server.get());
    return SSL_is_init_finished(server.get()) == 1;
  };
  for (const char* quick : {"X25519", "P-256", "P-521:P-256"}) EXPECT_TRUE(agreesBy(quick)) << quick;
  for (const char* slow : {"P-384", "P-521"}) EXPECT_FALSE(agreesBy(slow)) << slow;
}

// A server that lets other machines in, and who asks it.
struct EncryptedServerTest : NetTest {
  const std::string privateKey = makePrivateKey();
  HttpServer friends{[](const auto&) { return HttpServer::Response{.body = "welcome"}; }, 0, privateKey};
  const std::string place = "127.0.0.1:" + std::to_string(friends.port());

  ~EncryptedServerTest() override { expectedKeys().clear(); }

  http::Request ask(const std::string& url) {
    const http::Request request = http::get(url);
    until([&] { return friends.poll(), request.done(); });
    return request;
  }
};

TEST_F(EncryptedServerTest, IsTrustedByItsKeyAlone) {
  const std::string url = "https://" + place + "/";
  const http::Request unknown = ask(url);
  EXPECT_TRUE(unknown.failed() && unknown.isReached());
  EXPECT_EQ(unknown.refusedKey(), keyOf(privateKey));

  expectedKeys()[place] = keyOf(makePrivateKey());
  EXPECT_EQ(ask(url).refusedKey(), keyOf(privateKey));

  expectedKeys()[place] = keyOf(privateKey);
  EXPECT_EQ(ask(url).body(), "welcome");
  EXPECT_EQ(ask("http://" + place + "/").body(), "welcome") << "this machine may also ask without encryption";
  EXPECT_FALSE(ask("http://127.0.0.1:1/").isReached());
  EXPECT_TRUE(ask("https" + this->url("/").substr(4)).isReached()) << "it knows no encryption";
}

// Whoever stands between a friend and his server can answer anything.
TEST_F(EncryptedServerTest, IsNotTrustedWithAKeyOfAnUnknownKind) {
  const std::string hello = "0200002d0303" + std::string(64, '0') + "00c02b000005ff01000100";
  const std::string kind = "300306012a", day = "170d3730303130313030303030305a", noBits = "030100";
  const std::string certificate =
      "30403036020101" + kind + "3000301e" + day + day + "30003008" + kind + noBits + kind + noBits;
  const http::Request request = http::get("https://" + peer.address + "/");
  until([&] { return !peer.received.empty(); });
  peer.write(*fromHex("160303007d" + hello + "0b000048000045000042" + certificate));
  until([&] { return request.done(); });
  EXPECT_TRUE(request.failed() && request.isReached());
  EXPECT_EQ(request.refusedKey(), "");
}

TEST_F(EncryptedServerTest, TalksOverEncryptedSockets) {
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

TEST(Crowd, ANetworkIsAnAddressOrAHousehold) {
  const std::pair<const char*, const char*> cases[] = {
      {"203.0.113.7", "203.0.113.7"},
      {"::ffff:203.0.113.7", "203.0.113.7"},
      {"2001:db8:0:1:2:3:4:5", "2001:db8:0:1::"},
      {"127.0.0.1", ""},
      {"::ffff:127.0.0.1", ""},
      {"::1", ""},
  };
  for (const auto& [address, network] : cases)
    EXPECT_EQ(networkOf(boost::asio::ip::make_address(address)), network) << address;
}

TEST(Crowd, WhoCostsMuchWaitsAlone) {
  Crowd crowd;
  const auto waits = [&](const std::string& network) { return crowd.book(network, 1s) > Crowd::Clock::now(); };
  EXPECT_FALSE(waits("203.0.113.7"));
  EXPECT_TRUE(waits("203.0.113.7"));
  EXPECT_FALSE(waits("203.0.113.8"));
  EXPECT_TRUE(crowd.isOverrun("203.0.113.7"));
  EXPECT_FALSE(crowd.isOverrun("203.0.113.8"));
  for (int i = 0; i < 10; ++i) EXPECT_FALSE(waits("")) << "this machine";
}
