#include "net/known_servers.h"
#include "engine/net/server_key.h"
#include "game_test.h"

using namespace engine;

struct KnownServersTest : GameTest {
  ~KnownServersTest() override { expectedKeys().clear(); }
};

TEST_F(KnownServersTest, AnAddressMayComeAsItIsTyped) {
  const std::string key = "0123456789abcdefghjkmnpqrs";
  const std::array<std::string, 3> cases[] = {
      // typed, address, the key's place
      {"192.168.1.5:9000/" + key, "https://192.168.1.5:9000", "192.168.1.5:9000"},
      {" Game.Example:9000/0123456789ABCDEFGHJKMNPQRS ", "https://Game.Example:9000", "game.example:9000"},
      {"http://game.example:9000/" + key, "https://game.example:9000", "game.example:9000"},
      {"[2001:db8::5]:9000/" + key, "https://[2001:db8::5]:9000", "[2001:db8::5]:9000"},
      {"192.168.1.5:9000/" + key + "/.", "https://192.168.1.5:9000", "192.168.1.5:9000"},
      {"https://game.example", "https://game.example", ""},
      {"https://game.example/play/", "https://game.example/play", ""},
      {"https://game.example/our-own-spilled-ink", "https://game.example/our-own-spilled-ink", ""},
      {"game.example:9000", "https://game.example:9000", ""},
      {"127.0.0.1:9000", "http://127.0.0.1:9000", ""},
      {"http://localhost:9000/", "http://127.0.0.1:9000", ""},
      {"localhost:9000/" + key, "https://localhost:9000", "localhost:9000"},
  };
  for (const auto& [typed, address, place] : cases) {
    expectedKeys().clear();
    EXPECT_EQ(known_servers::enter(typed), address) << typed;
    const std::map<std::string, std::string> none, one{{place, key}};
    EXPECT_EQ(expectedKeys(), place.empty() ? none : one) << typed;
  }
  for (const char* wrong :
       {"", "ftp://game.example", "2001:db8::5", "game.example:90000", "a b", "game.example?x=1",
        "game.example:9000/0123456789abcdefghjkmnpqr", "game.example:9000/0123456789abcdefghjkmnpqrst"})
    EXPECT_THROW(known_servers::enter(wrong), std::invalid_argument) << wrong;
}

TEST_F(KnownServersTest, AKeyIsRememberedUntilThereIsAnother) {
  const std::string first = keyOf(makePrivateKey()), second = keyOf(makePrivateKey());
  const auto keyAtNextStart = [] {
    expectedKeys().clear();
    known_servers::enter("game.example:9000");
    return expectedKeys()["game.example:9000"];
  };
  known_servers::enter("game.example:9000/" + first);
  EXPECT_EQ(keyAtNextStart(), "") << "nobody has held it yet";
  for (const std::string& key : {first, second}) {
    known_servers::remember(known_servers::enter("game.example:9000/" + key));
    EXPECT_EQ(keyAtNextStart(), key);
  }
}
