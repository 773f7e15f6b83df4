/*
 * Runs a client socket against two partners: an HTTP server that greets and echoes, and a raw peer
 * for which the test writes every byte, including frames that a proper server would not send. A
 * watched socket appends its callbacks to one list, and the tests compare that whole list, so a
 * missing, repeated or misplaced callback fails them. Conditions on both ends are awaited with
 * `until`, since connections progress between the calls.
 */
#include "engine/net/web_socket.h"

#include <gmock/gmock.h>
#include <openssl/evp.h>

#include "net_fixture.h"

using namespace engine;
using namespace std::chrono_literals;
using testing::ElementsAre;

class WebSocketTest : public NetTest {
 protected:
  WebSocketTest() {
    server.acceptSockets("/chat", [this](WebSocket& socket, const HttpServer::Request& request) {
      // Points to the latest accepted socket until that one closes, so tests can also wait for the
      // server's end of a connection.
      joined = &socket;
      socket.onText = [&socket](std::string_view text) { socket.send("you said " + std::string(text)); };
      socket.onClosed = [this](int, const std::string&) { joined = nullptr; };
      // The greeting needs a first query value, so every successful address here carries a `name`.
      socket.send("welcome " + request.query.at(0).second);
    });
  }

  // Writes down what happens to a socket.
  void watch(WebSocket& socket) {
    socket.onOpen = [this] { events.push_back("open"); };
    socket.onText = [this](std::string_view text) { events.push_back("text " + std::string(text)); };
    socket.onBinary = [this](std::string_view bytes) { events.push_back("binary " + std::string(bytes)); };
    socket.onError = [this](const std::string&) { events.push_back("error"); };
    socket.onClosed = [this](int code, const std::string&) { events.push_back("closed " + std::to_string(code)); };
  }

  // Answers the handshake of a socket that opens the raw peer's address.
  void peerAccepts() {
    // The blank line ends the request's headers. Before it arrives, the key may be incomplete.
    until([&] { return peer.received.ends_with("\r\n\r\n"); });
    const std::string name = "Sec-WebSocket-Key: ";
    // A key is 16 bytes in Base64, which always makes 24 characters.
    const std::string key = peer.received.substr(peer.received.find(name) + name.size(), 24);
    const std::string seed = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";  // RFC 6455, 1.3
    unsigned char hash[EVP_MAX_MD_SIZE], text[64];
    unsigned size = 0;
    EVP_Digest(seed.data(), seed.size(), hash, &size, EVP_sha1(), nullptr);
    // The 20 bytes of a SHA-1 hash become 28 characters and a terminating zero, which the
    // conversion to a string below relies on.
    EVP_EncodeBlock(text, hash, int(size));
    // Forgets the request, so that afterwards `received` holds nothing but frames and its size can
    // be checked.
    peer.received.clear();
    peer.write(
        "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
        std::string(reinterpret_cast<char*>(text)) + "\r\n\r\n");
  }

  std::vector<std::string> events;
  WebSocket* joined = nullptr;  // the server's socket
};

TEST_F(WebSocketTest, TalksClosesAndReopens) {
  WebSocket socket(socketUrl("/chat?name=Maren"));
  watch(socket);
  // Text sent before opening is dropped without an error: no echo of it appears in the expected
  // events.
  socket.send("too early");
  for (int round = 0; round < 2; ++round) {
    events.clear();
    socket.open();
    // Opening a socket that is already connecting changes nothing; a second connection would add
    // another "open" and greeting.
    socket.open();
    EXPECT_FALSE(socket.isOpen());
    EXPECT_FALSE(socket.isClosed());
    until([&] { return socket.isOpen(); });
    socket.send("one");
    socket.send("둘");
    until([&] { return events.size() == 4; });
    socket.close();
    EXPECT_FALSE(socket.isOpen());
    socket.send("too late");
    // Waiting for the server's end too lets the next round start with `joined` empty.
    until([&] { return socket.isClosed() && !joined; });
    EXPECT_THAT(events,
                ElementsAre("open", "text welcome Maren", "text you said one", "text you said 둘", "closed 1000"));
  }
  EXPECT_TRUE(logged.empty());
}

TEST_F(WebSocketTest, CallbacksMayCloseReopenAndDestroyTheirSocket) {
  auto socket = std::make_unique<WebSocket>(socketUrl("/chat?name=Oda"));
  watch(*socket);
  int texts = 0;
  // Replaces the callback set by `watch`. The first greeting closes and reopens the socket from
  // within its own callback, and the second destroys it there. The destroyed socket reports no
  // "closed", so the list ends with "text".
  socket->onText = [&](std::string_view) {
    events.push_back("text");
    if (++texts == 1) {
      socket->close();
      socket->open();
    } else {
      socket.reset();
    }
  };
  socket->open();
  until([&] { return !socket && !joined; });
  EXPECT_THAT(events, ElementsAre("open", "text", "closed 1000", "open", "text"));
}

TEST_F(WebSocketTest, ServerMayClose) {
  WebSocket socket(socketUrl("/chat?name=Vix"));
  watch(socket);
  socket.open();
  until([&] { return joined; });
  // Text sent just before closing must still reach the client ahead of the close.
  joined->send("bye");
  joined->close();
  until([&] { return socket.isClosed() && !joined; });
  EXPECT_THAT(events, ElementsAre("open", "text welcome Vix", "text bye", "closed 1000"));
}

TEST_F(WebSocketTest, FailuresCloseOnlyTheirConnection) {
  // The addresses fail at different stages, from parsing to the handshake, yet all report the same
  // two events. The last one contains a line break that would otherwise add a header to the
  // request.
  for (const std::string& address : {std::string("ws://127.0.0.1:1"), std::string("nonsense"), socketUrl("/unknown"),
                                     std::string("ws://"), socketUrl("/chat?name=Vix HTTP/1.1\r\nHost: other")}) {
    WebSocket socket(address);
    watch(socket);
    events.clear();
    logged.clear();
    socket.open();
    until([&] { return socket.isClosed(); });
    EXPECT_THAT(events, ElementsAre("error", "closed 1006")) << address;
    EXPECT_EQ(logged.size(), 1u) << address;
  }

  // A text and a binary frame are received before the invalid one in `end`.
  const std::string fine = "\x81\x02hi\x82\x02yo";
  // The first ending announces 9 bytes but brings 5, the second sets reserved bits, and the third
  // is a text that isn't UTF-8.
  for (const std::string& end : {std::string("\x81\x09 half"), std::string("\xF1\x01x"), std::string("\x81\x01\xFF")}) {
    peer.received.clear();
    WebSocket socket("ws://" + peer.address);
    watch(socket);
    events.clear();
    logged.clear();
    socket.open();
    peerAccepts();
    peer.write(fine + end);
    // Waits for only three events because the unfinished frame becomes an error no sooner than the
    // connection ends.
    until([&] { return events.size() >= 3; });
    peer.closeConnection();
    until([&] { return socket.isClosed(); });
    EXPECT_THAT(events, ElementsAre("open", "text hi", "binary yo", "error", "closed 1006"));
    EXPECT_EQ(logged.size(), 1u);
  }
}

TEST_F(WebSocketTest, PingsDetectLostPeer) {
  const std::size_t pingSize = 6;  // an empty frame with its mask
  WebSocket socket("ws://" + peer.address);
  watch(socket);
  socket.startPings(20ms);
  // Starting twice must not double the pings, as the size check below would show.
  socket.startPings(20ms);
  socket.open();
  peerAccepts();
  until([&] { return !peer.received.empty(); });
  socket.stopPings();
  EXPECT_EQ(peer.received.size(), pingSize);
  // 0x89 is a final frame with opcode 9, a ping.
  EXPECT_EQ(peer.received[0], '\x89');
  peer.write(std::string("\x8A\0\x81\x02hi", 6));  // the answer and a text
  until([&] { return events.size() == 2; });

  socket.startPings(20ms);  // this time without an answer
  until([&] { return socket.isClosed(); });
  // The unanswered ping is the last one: the socket gives up instead of sending a third.
  EXPECT_EQ(peer.received.size(), 2 * pingSize);
  EXPECT_THAT(events, ElementsAre("open", "text hi", "error", "closed 1006"));
}

TEST_F(WebSocketTest, ClientThatDoesntReadIsDropped) {
  const RawClient deaf(server.port());
  deaf.askForSocket("/chat?name=Oda");
  until([&] { return joined; });
  std::size_t said = 0;
  const std::string line(64 << 10, 'x');
  until([&] {
    // Dropping the client clears `joined`, so it is tested before each line.
    for (int i = 0; joined && i < 100; ++i, said += line.size()) joined->send(line);
    return !joined;
  });
  // The server must give up before 64 MiB, or 1024 lines of 64 KiB, have been queued for a client
  // that never reads.
  EXPECT_LT(said, 64u << 20);
}
