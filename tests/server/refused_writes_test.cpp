// Plays short scenarios once for each database write that they cause, with that write refused. A client that then
// repeats its request must end up with the same account as without the failure.
#include "bare_socket.h"
#include "battle/flow/battle_end.h"
#include "core/base/compress_util.h"
#include "engine/net/http.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "refusing_disk.h"
#include "server/account.h"
#include "server/community/clans.h"
#include "server/play_test.h"

using namespace engine;
using namespace std::chrono_literals;

namespace {

struct RefusedWritesTest : WithDisk, OnlineTest {
  // Counts the first attempt too: the loop in insist starts at 1, so a request is sent at most 5
  // times, and an error that persists ends in a failed expectation instead of an endless loop.
  static constexpr int mostTries = 5;

  RefusedWritesTest() {
    setWallClock([] { return Date(2026, 6, 10, 12); });
    for (const char* const name : {"Bea", "Rowan"}) {
      HttpAgent::SESSION.clear();  // a key exchange with the old cookie would end the session of the other player
      logIn(name, prepared::heroesAt(20, 10) + prepared::rich());
      addresses_[name] = ConquestPartyManager::Instance()->Adress;
      before_[name] = storedAccount(name);
    }
  }

  // Repeats a request while the server answers that it can't save (error 9), as a player would.
  template <class Ask>
  void insist(const std::string& what, const Ask& ask) {
    std::string answer = ask();
    for (int tries = 1; answer.find(R"("E":"9")") != answer.npos && tries < mostTries; ++tries) answer = ask();
    EXPECT_EQ(answer.find(R"("E":")"), answer.npos) << what << ": " << answer;
  }
  // SESSION holds the cookie of the last login, so these requests come from Rowan.
  void request(const std::string& name, const Form& form = {}) {
    insist(name, [&] {
      // The dice start anew at every attempt, so a repeated request draws the same numbers as the
      // refused one and luck can't make the accounts differ.
      game->dice = Dice(1);
      http::Fields fields = form.fields;
      fields.emplace_back("t", "1");
      const http::Request sent = http::post(UIDefine::URL_GAME + name, fields,
                                            {.headers = {HttpAgent::SESSION.begin(), HttpAgent::SESSION.end()}});
      EXPECT_TRUE(app->runUntil([&] { return sent.done(); }));
      return sent.body();
    });
  }
  void say(BareSocket& peer, const std::string& name, const WebSocketAgent::Body& body = {}) {
    insist(name, [&] {
      // Without this, the wait below could take an earlier attempt's answer for the answer to this
      // one.
      peer.heard.clear();
      peer.say(name, body);
      EXPECT_TRUE(comes([&] { return peer.heard.find(name) != peer.heard.npos; })) << name;
      return peer.heard;
    });
  }

  // Returns both players' accounts and clans as text, without the mods, which are drawn at random.
  std::string sums() const {
    std::string all;
    for (const auto& [name, address] : addresses_) {
      Account account = storedAccount(name);
      account.mod_info.clear();
      all += toJson(account) + game->clans->nameOf(name) + "\n";
    }
    return all;
  }

  // The first life runs undisturbed: it counts the writes and yields the accounts that are due.
  // Then life runs once per write with that one refused, so 8 writes mean 8 more lives. Only the
  // accounts are put back in between; a life must itself undo other changes, as the clan's
  // scenario does by dissolving its clan.
  void liveWithEachWriteRefused(const std::function<void()>& life) {
    const int first = disk.writes();
    life();
    const int writes = disk.writes() - first;
    const std::string due = sums();
    EXPECT_GT(writes, 5);
    for (int refused = 1; refused <= writes && !HasFailure(); ++refused) {
      // Restoring comes before the refusal is set, so that these saves can't use it up.
      for (const auto& [name, account] : before_) game->accounts.save(name, account);
      disk.refuse(refused);
      life();
      disk.obey();
      EXPECT_EQ(sums(), due) << "without write " << refused << " of " << writes;
    }
    // After a restart the server has to read its data anew, which shows whether the disk agrees
    // with what was in memory.
    stopServer();
    startServer();
    EXPECT_EQ(sums(), due) << "on the disk";
  }

 protected:
  std::map<std::string, std::string> addresses_;  // of the conquest's web sockets, by nickname

 private:
  std::map<std::string, Account> before_;
};

}  // namespace

TEST_F(RefusedWritesTest, FirstStart) {
  const auto startAnew = [this] {
    stopServer();
    std::filesystem::remove_all(folder.path / "server");
    startServer();
  };
  const int first = disk.writes();
  startAnew();
  const int writes = disk.writes() - first;
  const std::size_t clans = game->clans->all().size();
  // The first, a middle and the last write stand for the rest; with 9 writes these are 1, 4 and 9.
  for (const int refused : {1, writes / 2, writes}) {
    disk.refuse(refused);
    try {
      startAnew();
    } catch (const DatabaseFailure&) {
      disk.obey();
      // This start keeps what the failed one has left in the folder, unlike startAnew, which would
      // delete it.
      startServer();
    }
    EXPECT_EQ(game->clans->all().size(), clans) << "without write " << refused << " of " << writes;
  }
}

TEST_F(RefusedWritesTest, LeagueBattle) {
  liveWithEachWriteRefused([this] {
    request("LeagueStart", {{"bin", ReqKey::Encrypt(LeagueStart::BinParameters{0, Credentials().device()})}});
    UIDataManager::Instance()->battleLog = Log::ofFiveHeroes().end(1).text;
    // The report is built once, before the first attempt, so repeated attempts send the same one.
    // The packet number goes up only after the request is through.
    request("LeagueEnd", BattleEnd::report());
    HttpAgent::INC_PACKET_NUMBER();
  });
}

TEST_F(RefusedWritesTest, ClanFoundedAndDissolved) {
  liveWithEachWriteRefused([this] {
    request("ClanCreate", {{"name", "Readers"}, {"visible", "False"}});
    EXPECT_EQ(game->clans->nameOf("Rowan"), "Readers");
    request("ClanAttendance");
    request("ClanDeconstruction");
  });
}

TEST_F(RefusedWritesTest, WholeConquest) {
  liveWithEachWriteRefused([this] {
    BareSocket bea(addresses_["Bea"]), rowan(addresses_["Rowan"]);
    ASSERT_TRUE(comes([&] { return bea.socket.isOpen() && rowan.socket.isOpen(); }));
    say(bea, "ConquestLogin", {{"nickname", "Bea"}});
    say(rowan, "ConquestLogin", {{"nickname", "Rowan"}});
    say(bea, "ConquestCreate", {{"rank", 0}, {"secret", false}});
    say(rowan, "ConquestJoin", {{"rank", 0}});
    say(rowan, "ConquestReady", {{"ready", true}});
    seconds += 6;
    say(bea, "ConquestBattle", {{"stage", 1}});
    say(bea, "ConquestBattleEnd", {{"battle_log", CompressUtil::Compression(Log::ofFiveHeroes().end(0).text)}});
    say(rowan, "ConquestActionPoint");
    // The results come unasked, so insist can't repeat anything here. The old text is dropped so
    // that only what arrives from now on can end the wait.
    rowan.heard.clear();
    bea.heard.clear();
    seconds += 1200;
    EXPECT_TRUE(comes([&] {
      return bea.heard.find("ConquestResult") != bea.heard.npos &&
             rowan.heard.find("ConquestResult") != rowan.heard.npos;
    }));
  });
}
