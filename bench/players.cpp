// Load test of the server: how long it takes to start with 10,000 accounts, and how long 300 players, each with a
// request or a chat message every two seconds, wait for an answer. Meanwhile a week ends. Then the same for friends,
// whose connections are encrypted, also while clients without the server's key keep connecting.
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "battle/flow/battle_end.h"
#include "bench.h"
#include "community/chat/chat_messages.h"
#include "core/base/compress_util.h"
#include "engine/base/date.h"
#include "engine/base/format.h"
#include "engine/data/assets.h"
#include "engine/net/http.h"
#include "engine/net/server_key.h"
#include "modes/start_requests.h"
#include "net/encrypted.h"
#include "server/account.h"
#include "server/community/clans.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "server/seasons.h"
#include "tour/prepared_accounts.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

// Fills a folder with accounts and clans, times a game server starting on it, and then lets the
// same players act on it three times: over plain connections, over encrypted ones, and over
// encrypted ones beside UnknownClients. One thread plays all players by a timetable, and its loop
// in play() also polls for their replies. The server's wall clock is derived from a counter that
// only play() advances, so it stands still between the plays and during logins. The week ends 30
// seconds into the first play.
constexpr int accounts = 10'000, clans = 500, membersOfAClan = 10;
constexpr int players = 300, perSecond = players / 2;
constexpr int secondsBefore = 30, secondsAfter = 10;  // before and after the end of the week
constexpr int silentClients = 2000, slowClients = 200;

std::string readerName(int number) { return "Reader" + std::to_string(number); }

// Called twice on the same folder: the first game writes the accounts and is released, the second
// has to load them, which is the start that main times.
std::shared_ptr<GameServer> startGame() {
  const Path packages = folders().content / "packages";
  const auto game =
      std::make_shared<GameServer>(*folderSource((packages / "tables").string()),
                                   folderSource((packages / "battle").string()), folders().data / "server");
  game->allowsDeveloperLogin = true;
  return game;
}

// Returns an account after months of play. Most of its data are statistics of its battles.
Account oldAccount(const GameTables& tables) {
  constexpr int battlesOfAHero = 25;
  Account account = newAccount("", tables);
  (prepared::regular() + prepared::allHeroes() + prepared::heroesAt(40, 20) + prepared::stagesCompleted(12) +
   prepared::rich() + prepared::stocked(2))
      .applyTo(account, tables);
  // The kinds go round below lineup::CONQUEST, so that each hero's 25 tallies are spread over
  // them.
  for (const HeroInfo& hero : account.hero_info)
    for (int i = 0; i < battlesOfAHero; ++i)
      account.tallies.push_back({hero.id, lineup::Kind(i % lineup::CONQUEST), 120 + i, 60 + i, 1 + i / 5, i % 6});
  for (const Period period : {Period::week, Period::month})
    account.seasons[std::size_t(period)].number = seasonNow(period);
  return account;
}

void makeAccounts() {
  const std::shared_ptr<GameServer> game = startGame();
  Account account = oldAccount(game->tables);
  // One transaction around all 10,000 accounts and the clans, instead of one for each save.
  game->database.transact([&] {
    for (int i = 0; i < accounts; ++i) {
      account.nickname = readerName(i);
      // Multiplying and taking the remainder scatters the values without a random generator, so
      // rankings have something to sort and each run gets the same accounts. Reader200, for
      // example, has 1 + 7400 % 5000 = 2401.
      account.exp = 1 + i * 37 % 5000;
      account.league.points = i * 53 % 2000;
      account.record_info.TotalLeagueWin = i * 31 % 500;
      account.record_info.TotalWorldWin = i * 71 % 5000;
      account.bestScores = {{"league", i * 91 % 900'000}, {"stage 1", i * 17 % 90'000}};
      for (HeroInfo& hero : account.hero_info) hero.r = 10 + (i + hero.id) % 80;
      game->accounts.save(account.nickname, account);
    }
    for (int i = 0; i < clans; ++i) {
      Clan clan = game->clans->found("Clan" + std::to_string(i), readerName(i));
      // Clan 3 gets Reader3 as its founder and Reader503, Reader1003 and so on up to Reader4503.
      // The steps of 500 keep anybody from being in two clans, and each of the 300 players is the
      // founder of the clan with their own number.
      for (int member = 1; member < membersOfAClan; ++member) game->clans->admit(clan, readerName(i + member * clans));
      game->clans->save(clan);
    }
  });
}

// Returns the report of a minute of battle, with that outcome.
std::string reportOf(int outcome) {
  std::string log;
  const auto line = [&](int target, int command, const std::string& parameters) {
    log += format("0,6000,{0},{1}&{2}:", target, command, parameters);
  };
  // Numbers the fighters in the order in which they appear: the five heroes get 0 to 4, and those
  // who follow get 5 to 9.
  int name = 0;
  for (const int hero : {1, 7, 9, 2, 5}) line(name++, 39, format("{0},3,1,0", hero));
  for (int i = 0; i < 500; ++i) {
    // The 500 lines fall into five blocks of 100. Each block begins with the appearance of a
    // fighter and ends with its command 11, after which the name moves on to the next.
    if (i % 100 == 0) line(name, 39, "101,1,0,1");
    line(name, 7, format("0,{0},0,1,0", 10 + i % 7));
    if (i % 100 == 99) line(name++, 11, "null");
  }
  line(99, 13, std::to_string(outcome));
  return CompressUtil::Compression(log);
}

// Response times in milliseconds.
struct Waits {
  std::vector<double> before, after;  // the end of the week

  // Takes a copy, because sorting would disturb the order of the original. For 4500 waits it
  // returns index 4455; for none, at() throws.
  static double p99(std::vector<double> all) {
    std::ranges::sort(all);
    return all.at(all.size() * 99 / 100);
  }
};

class Player {
 public:
  Player(int number, const std::string& server, const GameServer& game)
      : number_(number), nickname_(readerName(number)), address_(server) {
    // The cookie is still empty in this first request; the reply brings it, and the requests below
    // depend on it.
    cookie_ =
        ask("/Auth/ReqKey", {{"modulus", std::string(128, 'f')}, {"exponent", "010001"}}).header("Set-Cookie").value();
    ask("/TestLogin", {{"nickname", nickname_}});
    ask("/Game/TimeUpdate", {});  // begins the day
    // Read directly from the game in the same process, after the login has created the session.
    // The tickets for the chats and the key for encrypted parameters come from it.
    session_ = *game.sessionOf(nickname_);
    join<Net::WebSocket::NormalConnect>(chats_[0]);
    if (number < clans) join<Net::WebSocket::Connect>(chats_[1]);
  }

  // Sends a request or a chat message, by turns.
  void act(int turn, std::vector<double>& waits) {
    // Half of the players send a request while the other half chat, and they swap at the next
    // turn. Player 4 sends a request at turn 0, writes to the world at turn 1, sends a request at
    // turn 2 and writes to the clan at turn 3.
    if ((turn + number_) % 2 == 0)
      request(turn / 2, waits);
    else
      say(turn / 2 % 2, waits);
  }

 private:
  struct Chat {
    std::unique_ptr<WebSocket> socket;
    std::string line = {};  // the last message, until the server sends it back
    bench::Stopwatch said = {};
    std::vector<double>* waits = nullptr;
  };

  http::Request ask(const std::string& path, const http::Fields& form) const {
    const http::Request request = http::post(address_ + path, form, {.headers = {{"Cookie", cookie_}}});
    for (; !request.done(); http::poll()) http::wait(1s);
    if (request.failed()) throw std::runtime_error(path + ": " + request.error());
    return request;
  }

  template <class Entry>
  void join(Chat& chat) {
    chat.socket = std::make_unique<WebSocket>("ws" + address_.substr(4) + SocketServer::chatPath + '?' +
                                              SocketServer::ticketName + '=' + session_.ticket);
    // Keeps a reference to an element of chats_, so a Player must not move; play() holds each by
    // pointer for this reason.
    chat.socket->onText = [&chat](std::string_view text) {
      // The lines of other players come here too. The nickname at the beginning of a line tells
      // one's own apart.
      if (chat.line.empty() || text.find(chat.line) == text.npos) return;
      chat.waits->push_back(chat.said.milliseconds());
      chat.line.clear();
    };
    bool isOpen = false;
    chat.socket->onOpen = [&] { isOpen = true; };
    chat.socket->open();
    // Nothing else polls the sockets while a player is being constructed, so the loop has to do it
    // itself.
    while (!isOpen) {
      std::this_thread::sleep_for(1ms);
      WebSocket::pollAll();
    }
    chat.socket->send(format(R"({{"H":"{0}","C":{{"nickname":"{1}"}}}})", Entry::Name(), nickname_));
  }

  void say(int which, std::vector<double>& waits) {
    Chat& chat = chats_[std::size_t(which)];
    // A player writes to the same chat every fourth turn, which is every eight seconds. A line
    // that takes longer ends the run here, as there is room for only one at a time.
    if (!chat.line.empty()) throw std::runtime_error("a line of " + nickname_ + " hasn't come back");
    chat.line = format("{0} says: has anybody beaten the Great Spill?", nickname_);
    chat.said = {};
    chat.waits = &waits;
    const std::string name = which ? Net::WebSocket::ClanChat::Name() : Net::WebSocket::NormalChat::Name();
    chat.socket->send(format(R"({{"H":"{0}","C":{{"msg":"{1}"}}}})", name, chat.line));
  }

  void request(int turn, std::vector<double>& waits) {
    struct Kind {
      std::string name;
      http::Fields form = {};
    };
    const auto report = [&](int outcome) {
      // The battles' reports carry the numbers 0, packetBase, 2 * packetBase and so on. The
      // product is formed unsigned, where running over is defined, unlike with int.
      const int number = int(std::uint32_t(reports_++) * std::uint32_t(session_.packetBase));
      return http::Fields{{"result", reportOf(outcome)},
                          {"bin", Encrypt(BattleEnd::BinParameters{number}, session_.key)}};
    };
    // Functions rather than finished requests, so that only the chosen one is built. Building a
    // report advances reports_, so building all of them each time would skip numbers.
    const std::vector<std::function<Kind()>> kinds{
        [&] { return Kind{"StageStart", {{"bin", Encrypt(StageStart::BinParameters{.stage_id = 1}, session_.key)}}}; },
        [&] { return Kind{"StageEnd", report(0)}; },
        [&] { return Kind{"LeagueStart", {{"bin", Encrypt(LeagueStart::BinParameters(), session_.key)}}}; },
        [&] { return Kind{"LeagueEnd", report(1)}; },
        [] { return Kind{"TimeUpdate"}; },
        [] { return Kind{"MessageList"}; },
        [] { return Kind{"NoticeList"}; },
        [] { return Kind{"ClanList"}; },
        [&] { return Kind{"ClanInfo", {{"name", "Clan" + std::to_string(number_)}}}; },
        [] { return Kind{"LeagueMain"}; },
        [] { return Kind{"LeagueRankList"}; },
        [] { return Kind{"WeeklyRewardTopUser"}; },
        [] { return Kind{"WeeklyRewardMyAward"}; },
        [] { return Kind{"WeeklyRewardInfo", {{"id", "201"}}}; },
        [&] { return Kind{"AnalyticsHeroRankList", {{"kind", "1"}, {"v1", std::to_string(1 + number_ % 5)}}}; },
        [] { return Kind{"HeroRecord"}; },
        [&] { return Kind{"HeroSetFormation", {{"kind", "1"}, {"formation", std::to_string(1 + turn % 2)}}}; },
    };
    // No player's first request is the report of a battle.
    const int first = number_ % int(kinds.size()), shift = first == 1 || first == 3;
    // Players begin at different places in the list of 17 and then go through it in order, so each
    // end of a battle follows its start. Player 3 would begin with LeagueEnd and is moved back by
    // one to LeagueStart.
    const Kind kind = kinds[std::size_t(first - shift + turn) % kinds.size()]();
    http::post(address_ + "/Game/" + kind.name, kind.form,
               {.headers = {{"Cookie", cookie_}},
                .whenDone = [&waits, name = kind.name, asked = bench::Stopwatch()](const http::Request& reply) {
                  if (reply.failed() || reply.body().find("\"E\"") != std::string::npos)
                    throw std::runtime_error(name + ": " + reply.error() + reply.body().substr(0, 200));
                  waits.push_back(asked.milliseconds());
                }});
  }

  const int number_;
  const std::string nickname_, address_;
  std::string cookie_;
  GameServer::Session session_;
  std::array<Chat, 2> chats_;  // of the world and of the clan
  int reports_ = 0;
};

// Clients without the server's key: most send nothing, some a TLS handshake byte by byte. They reconnect whenever the
// server closes the connection.
class UnknownClients {
 public:
  explicit UnknownClients(int port) : thread_([this, port] { run(port); }) {}
  ~UnknownClients() {
    // The thread looks at this flag between connections and after its sleep, so joining can take
    // about a second.
    isOver_ = true;
    thread_.join();
  }

 private:
  void run(int port) {
    std::vector<int> wires(silentClients + slowClients, -1);
    for (int turn = 0; !isOver_; ++turn) {
      for (int i = 0; i < int(wires.size()) && !isOver_; ++i) {
        int& wire = wires[std::size_t(i)];
        char byte;
        const bool isSlow = i >= silentClients;
        // While a connection is open and silent, recv returns -1 with EAGAIN, and the client
        // stays. When the server has closed it, recv returns 0, and the client gets a new
        // connection below.
        if (wire >= 0 && recv(wire, &byte, 1, MSG_DONTWAIT) != 0 && errno == EAGAIN) {
          // One byte in each pass, so about one a second. The array has five bytes, because the
          // closing zero of the literal counts too.
          if (isSlow) send(wire, &hello[std::size_t(turn) % sizeof hello], 1, MSG_NOSIGNAL | MSG_DONTWAIT);
          continue;
        }
        if (wire >= 0) close(wire);
        wire = connectTo(port);
      }
      std::this_thread::sleep_for(1s);
    }
    for (const int wire : wires) close(wire);
  }

  static int connectTo(int port) {
    const int wire = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const sockaddr_in to{AF_INET, htons(std::uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
    connect(wire, reinterpret_cast<const sockaddr*>(&to), sizeof to);
    return wire;
  }

  static constexpr char hello[] = "\x16\x03\x01\x02";  // beginning of a TLS handshake
  std::atomic<bool> isOver_ = false;
  // Declared last, so that isOver_ is initialized before the thread starts and reads it.
  std::thread thread_;
};

Waits play(const std::string& server, const GameServer& game, std::atomic<int>& milliseconds) {
  std::vector<std::unique_ptr<Player>> all;
  for (int i = 0; i < players; ++i) all.push_back(std::make_unique<Player>(i, server, game));
  Waits waits;
  constexpr int acts = (secondsBefore + secondsAfter) * perSecond;
  // A later play continues from the time where the one before stopped, so the wall clock doesn't
  // jump back.
  const int begun = milliseconds;
  const bench::Stopwatch watch;
  // Ends only when each act has its answer, so no callback is left that refers to the waits
  // returned here.
  for (int done = 0; int(waits.before.size() + waits.after.size()) < acts;) {
    // Acts are due every 6.7 ms, regardless of the answers. Act 650 is turn 2 of player 50, and
    // 6000 acts make 20 turns each. The first 4500 count as before the end of the week, by when
    // they are sent, not by when they are answered.
    for (; done < acts && done * 1000.0 / perSecond <= watch.milliseconds(); ++done)
      all[std::size_t(done % players)]->act(done / players,
                                            done < secondsBefore * perSecond ? waits.before : waits.after);
    milliseconds = begun + int(watch.milliseconds());
    http::poll();
    WebSocket::pollAll();
    std::this_thread::sleep_for(200us);
  }
  return waits;
}

}  // namespace

int main() {
  folders().data = std::filesystem::temp_directory_path() / "bench-players";
  // An earlier run that was broken off may have left its accounts here, which would count in the
  // start.
  std::filesystem::remove_all(folders().data);
  LocalServer::allowManyPlayers();
  std::atomic<int> milliseconds = 0;  // the clock stands until all players are logged in
  // Set before the accounts are made, so that they belong to the week that is about to end.
  setWallClock([&milliseconds] {
    return Date(2026, 6, 15) - std::chrono::seconds(secondsBefore) + std::chrono::milliseconds(milliseconds);
  });
  makeAccounts();

  const bench::Stopwatch start;
  const std::shared_ptr<GameServer> game = startGame();
  bench::figure("net.start_with_10000_accounts", start.milliseconds() / 1000, "s", "<=4");
  const std::string privateKey = makePrivateKey();
  // The same server takes plain and encrypted connections on one port: the first play uses its
  // plain address, the later ones https with the same port.
  const LocalServer server(LocalServer::partsOf(game), 0, LocalServer::WithoutPort::Throw, privateKey);
  const Waits waits = play(server.address(), *game, milliseconds);
  bench::figure("net.answer_to_300_players_p99", Waits::p99(waits.before), "ms", "<=50");
  bench::figure("net.answer_as_a_week_ends_p99", Waits::p99(waits.after), "ms", "<=50");

  const std::string place = "127.0.0.1:" + std::to_string(server.port());
  // The client looks up the key by host and port, so the entry has to be there before the first
  // encrypted connection.
  expectedKeys()[place] = keyOf(privateKey);
  // The week is already over in this play, so before only means its first 30 seconds, the same
  // number of acts as in the plain play.
  bench::figure("net.answer_to_300_friends_p99", Waits::p99(play("https://" + place, *game, milliseconds).before), "ms",
                "<=50");
  // Lives until the end of main, so the strangers keep connecting during the logins and the whole
  // play. It is destroyed before the server, which is declared earlier.
  const UnknownClients strangers(server.port());
  bench::figure("net.answer_among_strangers_p99", Waits::p99(play("https://" + place, *game, milliseconds).before),
                "ms", "<=100");
  std::filesystem::remove_all(folders().data);
}
