// Times of the connection on the main thread: a large login, many requests at once, a flood of chat messages. Times of
// the server: how long players wait for its answers, and how long it takes to refuse a client that doesn't know its
// key.
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <random>
#include <thread>

#include "bench.h"
#include "community/chat/chat_messages.h"
#include "community/chat/chatting_popup_manager.h"
#include "core/base/compress_util.h"
#include "core/ui/ui_define.h"
#include "engine/app/app.h"
#include "engine/base/budget.h"
#include "engine/base/bytes.h"
#include "engine/data/assets.h"
#include "engine/data/json_value.h"
#include "engine/net/encryption.h"
#include "engine/net/server_key.h"
#include "login/sign_in_requests.h"
#include "login/test_login.h"
#include "net/encrypted.h"
#include "net/http_compression.h"
#include "net/session_requests.h"
#include "net/web_socket_handler.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tour/prepared_accounts.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

// Measures both ends of the connection in one process, with the servers on this machine. The login
// needs no server: it compares full decoding with bare unpacking and parsing. For requests and
// chat, the client advances in app.frame(), and the time counted is that of the calling thread.
// For the answers of the game server, http::poll() drives the client and real time counts. The
// refusals turn this round: the server runs on the measured thread and the clients on another.
constexpr auto frameTime = 16'667us;

// The generator has a fixed seed, so each run measures the same data.
std::string megabyteOfPlayer() {
  std::mt19937 numbers(1);
  const auto any = [&](int most) { return int(numbers() % unsigned(most)); };
  TestLogin player;
  player.nickname = "Rowan";
  // Writing the whole player as JSON is slow, so the size is looked at only when id is a multiple
  // of 100. The lists therefore end with 99, 199, 299 and so on entries, at the first such count
  // that reaches 1 << 20 bytes.
  for (int id = 1; id % 100 != 0 || toJson(player).size() < 1 << 20; ++id) {
    player.hero_info.push_back({id, any(50), any(50), any(99), any(99), any(2), any(300), any(400), any(400)});
    player.stage_info.push_back({id, any(12), {any(2), any(2), any(2), any(2), any(2), any(2)}, any(2) == 0});
    player.mod_info.push_back({id, any(99)});
    player.item_info.push_back({id, any(99)});
  }
  return toJson(player);
}

// Of a login only the one-time password is encrypted; the player's state is compressed and wrapped.
void measureLogin() {
  const std::string state = megabyteOfPlayer(), packed = packBzip2(state), key(32, 'A');
  const std::string body = toJson(HttpCompression{CompressUtil::Compression(state)});
  AccountLogin::BinResult password;
  password.map["otp"] = key;
  const std::string bin = Encrypt(password, key);

  // The least that a login of this size can cost. Dividing by it makes the figure a ratio, which
  // depends less on the speed of the machine.
  const double bare = bench::nanoseconds([&] {
    if (nlohmann::json::parse(unpackBzip2(packed, budget::reply).value()).empty()) std::abort();
  });
  const double whole = bench::nanoseconds([&] {
    // Both are new in each run, so that no run finds lists that an earlier one has filled.
    HttpCompression wrapper;
    TestLogin reply;
    // Decrypt gives something false on failure, but fromJson and readJson give something true,
    // hence the single negation.
    if (!Decrypt<AccountLogin::BinResult>(bin, key) || fromJson(body, wrapper)) std::abort();
    if (readJson(CompressUtil::Decompression(wrapper.zip).value(), typeOf<TestLogin>(), &reply)) std::abort();
  });
  bench::figure("net.login_decode", whole / bare, "x", "<=3");
}

// Sends all requests in one frame; the server takes a millisecond for each.
void measureRequests(App& app) {
  constexpr int count = 200;
  const LocalServer server({{"/",
                             [](const HttpServer::Request&) {
                               std::this_thread::sleep_for(1ms);
                               return HttpServer::Response{.body = R"({"list":[{"game_code":"ZQ1","state":"0"}]})"};
                             }}},
                           0);
  UIDefine::URL_AUTH = server.address() + "/";
  double best = 1e9;
  // A round yields its slowest frame, and the best of five rounds counts, so that a single
  // disturbance from outside doesn't decide the figure.
  for (int round = 0; round < 5; ++round) {
    int sent = 0, answered = 0;
    double longest = 0;
    while (answered < count) {
      const bench::ThreadWatch watch;
      // All 200 go out in the first frame, within the watch. The callback refers to a local of the
      // round, which is fine because the round doesn't end before all callbacks have run.
      for (; sent < count; ++sent) ServerList::Request([&](const ServerList&) { ++answered; });
      app.frame();
      longest = std::max(longest, watch.milliseconds());
      std::this_thread::sleep_for(frameTime);
    }
    best = std::min(best, longest);
  }
  bench::figure("net.frame_with_200_requests", best, "ms", "<=5");
}

std::string readerName(int number) { return "Reader" + std::to_string(number); }

// Logs in so many players, and returns their session cookies.
std::vector<std::string> logInAt(const LocalServer& server, int players) {
  // Sends a request and blocks until its reply is there; http::poll() has to be called for the
  // request to get done.
  const auto replyTo = [&](const std::string& path, const http::Fields& form, const std::string& cookie) {
    const http::Request request = http::post(server.address() + path, form, {.headers = {{"Cookie", cookie}}});
    for (; !request.done(); http::poll()) http::wait(1s);
    if (request.failed()) throw std::runtime_error(path + ": " + request.error());
    return request;
  };
  std::vector<std::string> cookies;
  for (int i = 0; i < players; ++i) {
    // The first reply carries the session cookie, which the login and all later requests of this
    // player send back.
    const http::Request key = replyTo("/Auth/ReqKey", {{"modulus", std::string(128, 'f')}, {"exponent", "010001"}}, "");
    cookies.push_back(key.header("Set-Cookie").value());
    replyTo("/TestLogin", {{"nickname", readerName(i)}}, cookies.back());
    replyTo("/Game/TimeUpdate", {}, cookies.back());  // begins the day
  }
  return cookies;
}

// Each player requests the day's state once a second, and every tenth time changes a formation instead, which is
// written to the disk.
void measureServer() {
  constexpr int players = 200, requests = 20 * players;
  const Path packages = folders().content / "packages";
  const auto game =
      std::make_shared<GameServer>(*folderSource((packages / "tables").string()),
                                   folderSource((packages / "battle").string()), folders().data / "server");
  game->allowsDeveloperLogin = true;
  const Preparation player = prepared::regular() + [](PlayerState& account) { account.exp = 1'000'000; };
  for (int i = 0; i < players; ++i) player.applyAt(*game, readerName(i));
  const LocalServer server(LocalServer::partsOf(game), 0);
  const std::vector<std::string> cookies = logInAt(server, players);

  std::vector<double> waits;
  const auto ask = [&](int number) {
    // Request 1234 belongs to reader 34 in round 6; 34 + 6 is divisible by 10, so it changes the
    // formation. In each round 20 of the 200 players do so.
    const int reader = number % players, round = number / players;
    const bool changes = (reader + round) % 10 == 0;
    // A player writes twice in the 20 rounds, ten rounds apart, first formation 1 and then 2, so
    // the second write really changes something.
    const http::Fields formation{{"kind", "1"}, {"formation", std::to_string(round / 10 % 2 + 1)}};
    http::post(server.address() + (changes ? "/Game/HeroSetFormation" : "/Game/TimeUpdate"),
               changes ? formation : http::Fields(),
               {.headers = {{"Cookie", cookies[std::size_t(reader)]}},
                .whenDone = [&waits, asked = bench::Stopwatch()](const http::Request& reply) {
                  // The server can also report an error in a reply that arrived well, under the
                  // key E. Such quick refusals would make the figure look better than it is.
                  if (reply.failed() || reply.body().find("\"E\"") != std::string::npos) std::abort();
                  waits.push_back(asked.milliseconds());
                }});
  };
  const bench::Stopwatch watch;
  for (int sent = 0; int(waits.size()) < requests; http::poll()) {
    // Requests leave by the clock, one every 5 ms, whether or not earlier ones are answered. A
    // slow server therefore gets no relief, and its delays show in the waits. If the loop falls
    // behind, it sends all that are due.
    for (; sent < requests && sent * 1000.0 / players <= watch.milliseconds(); ++sent) ask(sent);
    std::this_thread::sleep_for(500us);
  }
  std::ranges::sort(waits);
  // With 4000 sorted waits this is index 3960, so 39 are at least as long.
  bench::figure("net.answer_to_200_players_p99", waits[waits.size() * 99 / 100], "ms", "<=50");
}

// Receives messages over a real socket into the chat's lists. The server sends a frame's share of them whenever the
// client sends one.
void measureChat(App& app) {
  // 10,000 / 60 + 1 is 167 lines a frame, so 30,000 lines take 180 shares, or about three seconds.
  constexpr int lines = 30'000, linesAFrame = 10'000 / 60 + 1;
  const auto flood = [](WebSocket& socket, const HttpServer::Request&) {
    // The count is shared and outlives the call, so numbering goes on from one share to the next.
    socket.onText = [&socket, sent = std::make_shared<int>()](std::string_view) {
      Net::WebSocket::NormalChat line;
      line.nickname = "Rowan";
      line.msg = "Has anybody beaten the Great Spill without a healer?";
      for (int i = 0; i < linesAFrame; ++i) {
        // The time serves as a serial number from 1 on; heard() reads from it how many lines have
        // come.
        line.time = ++*sent;
        socket.send(toJson(WebSocketHandler{line.Name(), toJson(line), std::nullopt}));
      }
    };
  };
  const LocalServer server({{"/chat", {}, flood}}, 0);
  ChattingPopupManager& chat = *ChattingPopupManager::Instance();
  chat.Init("127.0.0.1:" + std::to_string(server.port()) + "/chat");
  const auto heard = [&] { return chat.AllChatDataList.empty() ? 0 : chat.AllChatDataList.back().time; };

  const bench::ThreadWatch watch;
  while (heard() < lines) {
    Net::WebSocket::NormalChat::REQ("More");
    app.frame();
    std::this_thread::sleep_for(frameTime);
  }
  // Seconds of this thread for each 10,000 lines, which is the share of a core at 10,000 lines a
  // second: 600 ms for 30,000 lines would be 0.2. It divides by heard() because the last share can
  // go beyond 30,000.
  bench::figure("net.chat_10000_a_second", watch.milliseconds() / 1000 * 10'000 / double(heard()), "cores", "<=0.5");
  Nets::Reset();
}

// Returns the first bytes of a TLS client that sends an extension of this size.
std::string clientHello(std::size_t extraBytes) {
  const std::unique_ptr<SSL_CTX, Release<SSL_CTX_free>> context(SSL_CTX_new(TLS_client_method()));
  // OpenSSL takes a plain function pointer, so the callback can't capture anything and reads a
  // static instead. It is made in the first call, which thus sets the size for the whole run.
  static const std::string extra(extraBytes, 'x');
  const auto add = [](SSL*, unsigned, unsigned, const unsigned char** bytes, std::size_t* size, X509*, std::size_t,
                      int*, void*) {
    *bytes = reinterpret_cast<const unsigned char*>(extra.data());
    *size = extra.size();
    return 1;
  };
  SSL_CTX_add_custom_ext(context.get(), 65'301, SSL_EXT_CLIENT_HELLO, add, nullptr, nullptr, nullptr, nullptr);
  const std::unique_ptr<SSL, Release<SSL_free>> client(SSL_new(context.get()));
  // The SSL object takes over both BIOs in SSL_set_bio and frees them, so this pointer is only
  // borrowed.
  BIO* const sent = BIO_new(BIO_s_mem());
  SSL_set_bio(client.get(), BIO_new(BIO_s_mem()), sent);
  // Writes the ClientHello to memory and then gives up, because there is no answer to read. The
  // failure is expected, so its result is ignored.
  SSL_connect(client.get());
  char* bytes = nullptr;
  const long size = BIO_get_mem_data(sent, &bytes);
  return {bytes, std::size_t(size)};
}

// A flood of clients that don't prove that they know the server's key, with the largest ClientHello that there can be.
void measureRefusals() {
  constexpr int clients = 5000;
  HttpServer server([](const auto&) { return HttpServer::Response(); }, 0, makePrivateKey());
  const std::string hello = clientHello(65'000);
  std::atomic<bool> isOver = false;
  std::thread flood([&] {
    for (int i = 0; i < clients; ++i) {
      const int wire = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
      const sockaddr_in to{AF_INET, htons(std::uint16_t(server.port())), {htonl(INADDR_LOOPBACK)}, {}};
      connect(wire, reinterpret_cast<const sockaddr*>(&to), sizeof to);
      // Without MSG_NOSIGNAL, a connection that the server has already closed could end the whole
      // process with SIGPIPE.
      send(wire, hello.data(), hello.size(), MSG_NOSIGNAL);
      char answer[64];
      // Waits for the server to close the connection before the next client comes, so the clients
      // follow one another.
      while (recv(wire, answer, sizeof answer, 0) > 0) {
      }
      close(wire);
    }
    isOver = true;
  });
  // Counts only this thread, on which runFor serves the connections; the work of the flooding
  // clients stays out.
  const bench::ThreadWatch watch;
  while (!isOver) server.runFor(10ms);
  bench::figure("net.refusal", watch.milliseconds() / clients, "ms", "<=0.3");
  flood.join();
}

}  // namespace

int main() {
  // Set before anything else, because measureServer keeps the game's data below this folder.
  folders().data = std::filesystem::temp_directory_path() / "bench-net";
  App app({.patience = 0ms});  // frames go on while replies are on their way, as in a window
  measureLogin();
  measureRequests(app);
  measureChat(app);
  measureServer();
  measureRefusals();
  std::filesystem::remove_all(folders().data);
}
