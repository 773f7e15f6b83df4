/*
 * Checks how a typed address becomes a URL, which key is then expected of that server, and by
 * which id the player is known there. `enter` reads the text and puts the key into the map
 * `expectedKeys`, which the whole process shares. `remember` keeps the key for later starts, when
 * the address alone is enough. Ids and keys last in known_servers.json, so tests clear the map to
 * imitate a new start, and write or block the file to see how stored state is treated.
 */
#include "net/known_servers.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/net/address.h"
#include "engine/net/server_key.h"
#include "game_test.h"

using namespace engine;
using testing::HasSubstr;

struct KnownServersTest : GameTest {
  ~KnownServersTest() override { expectedKeys().clear(); }
};

TEST_F(KnownServersTest, ReadsTypedAddresses) {
  const std::string key = "0123456789abcdefghjkmnpqrs";
  // The second case shows what is normalized: spaces are cut off and the key and its place become
  // lower case, while the URL keeps the typed capitals. A key has 26 characters. Behind https, a
  // path such as "our-own-spilled-ink" isn't taken for one, so no key is expected there.
  const std::array<std::string, 3> cases[] = {
      // typed text, URL, address for which the key is stored in `expectedKeys`
      {"192.168.1.5:9000/" + key, "https://192.168.1.5:9000", "192.168.1.5:9000"},
      {" Game.Example:9000/0123456789ABCDEFGHJKMNPQRS ", "https://Game.Example:9000", "game.example:9000"},
      {"http://game.example:9000/" + key, "https://game.example:9000", "game.example:9000"},
      {"[2001:db8::5]:9000/" + key, "https://[2001:db8::5]:9000", "[2001:db8::5]:9000"},
      {"192.168.1.5:9000/" + key + "/.", "https://192.168.1.5:9000", "192.168.1.5:9000"},
      {"https://game.example", "https://game.example", ""},
      {"https://game.example/play/", "https://game.example/play", ""},
      {"https://game.example/our-own-spilled-ink", "https://game.example/our-own-spilled-ink", ""},
      {"localhost:9000/" + key, "https://localhost:9000", "localhost:9000"},
  };
  for (const auto& [typed, url, place] : cases) {
    // A key left by the case before could hide that this one stored none, or make a keyless case
    // fail.
    expectedKeys().clear();
    EXPECT_EQ(known_servers::enter(typed), url) << typed;
    const std::map<std::string, std::string> none, one{{place, key}};
    EXPECT_EQ(expectedKeys(), place.empty() ? none : one) << typed;
  }
  // Each text is a part of the expected message. The last two keys have 13 and 27 characters, one
  // too short and one too long, and 90000 is above the highest port, 65535.
  const std::pair<const char*, const char*> wrong[] = {
      {"", "no server's address"},
      {"ftp://game.example", "no server's key"},
      {"2001:db8::5", "no server's address"},
      {"game.example:90000", "no server's address"},
      {"a b", "no server's address"},
      {"game.example?x=1", "no server's address"},
      {"game.example:9000", "The key of game.example:9000 is missing"},
      {"http://localhost:9000/", "The key of localhost:9000 is missing"},
      {"game.example:9000/0123456789abc", "no server's key"},
      {"game.example:9000/0123456789abcdefghjkmnpqrst", "no server's key"},
  };
  for (const auto& [typed, problem] : wrong) {
    // Stays empty if nothing is thrown, and then the search below fails as it should.
    std::string said;
    try {
      known_servers::enter(typed);
    } catch (const std::invalid_argument& error) {
      said = error.what();
    }
    EXPECT_NE(said.find(problem), said.npos) << typed << ": " << said;
  }
}

TEST_F(KnownServersTest, RemembersServerKeys) {
  const std::string first = keyOf(makePrivateKey()), second = keyOf(makePrivateKey());
  // Stands for a game that was really played: the key is remembered only after the address was
  // entered.
  const auto play = [](const std::string& typed) { known_servers::remember(known_servers::enter(typed)); };
  // Forgets the keys in memory and enters the bare address, so a key can come only from the file.
  const auto keyAtNextStart = [](const std::string& address) {
    expectedKeys().clear();
    known_servers::enter(address);
    return expectedKeys()[address];
  };
  known_servers::enter("game.example:9000/" + first);
  EXPECT_THROW(keyAtNextStart("game.example:9000"), std::invalid_argument) << "no server has proved that key yet";
  play("game.example:9000/" + first);
  EXPECT_EQ(keyAtNextStart("game.example:9000"), first);
  play("game.example:9000/" + second);
  EXPECT_EQ(keyAtNextStart("game.example:9000"), second);
  // One key may belong to two addresses: the new place gets `first`, and game.example keeps
  // `second`.
  play("moved.example:9000/" + first);
  EXPECT_EQ(keyAtNextStart("moved.example:9000"), first);
  EXPECT_EQ(keyAtNextStart("game.example:9000"), second);

  const std::string own = keyOf(makePrivateKey());
  known_servers::rememberOwn(own, 9000);
  play("127.0.0.1:9000/" + own);
  EXPECT_EQ(known_servers::last(), "moved.example:9000") << "the player's own server isn't a friend's";
}

TEST_F(KnownServersTest, GivesEachServerItsOwnId) {
  const std::string first = keyOf(makePrivateKey()), second = keyOf(makePrivateKey());
  const auto idAt = [](const std::string& typed) { return known_servers::idAt(known_servers::enter(typed)); };
  const std::string id = idAt("game.example:9000/" + first);
  // The id follows the key and not the address: another key at the same address gets a new id, and
  // the same key elsewhere gets the old one.
  EXPECT_NE(idAt("game.example:9000/" + second), id) << "another server has the address";
  EXPECT_EQ(idAt("game.example:9000/" + first), id);
  EXPECT_EQ(idAt("moved.example:9000/" + first), id);

  // `second` got an id as a stranger's server above, so it doesn't become the player's own. The
  // next key has never been seen and does.
  known_servers::rememberOwn(second, 9000);
  EXPECT_FALSE(known_servers::isOwn(second)) << "a guest who takes over the server keeps his account";
  const std::string own = keyOf(makePrivateKey());
  known_servers::rememberOwn(own, 9000);
  EXPECT_TRUE(known_servers::isOwn(own));
  known_servers::rememberOwn(keyOf(makePrivateKey()), 9000);
  EXPECT_TRUE(known_servers::isOwn(own)) << "the first server has moved, and another one began in its folder";
}

TEST_F(KnownServersTest, ServersOfOneWebNameGetTheirOwnIds) {
  const auto at = [](const char* url) {
    return std::pair(known_servers::idAt(url), known_servers::webNameOf(*http::Address::read(url)));
  };
  const char* const urls[] = {"https://x.example/", "https://x.example/anna/", "https://x.example/ben/",
                              "https://x.example:9000/"};
  std::set<std::string> ids, names;
  // Sets drop duplicates, so a shared id or name would make them smaller than the list of URLs.
  for (const char* const url : urls) ids.insert(at(url).first), names.insert(at(url).second);
  EXPECT_EQ(ids.size(), std::size(urls));
  EXPECT_EQ(names.size(), std::size(urls));

  // Earlier versions stored one id for all folders. The player has accounts by it already.
  writeFile(folders().data / "known_servers.json", R"({"ids":{"x.example:443":"7"}})");
  // 443 is the port of https. Without an entry of its own, the folder falls back to that of the
  // whole host, and then shares its name as well.
  for (const char* const url : {"https://x.example/", "https://x.example/anna/"})
    EXPECT_EQ(at(url), std::pair(std::string("7"), std::string("x.example"))) << url;
  writeFile(folders().data / "known_servers.json", R"({"ids":{"x.example:443":"7","x.example:443/anna/":"8"}})");
  EXPECT_EQ(at("https://x.example/anna/").first, "8");
}

TEST_F(KnownServersTest, NoGameBeginsWithAnUnsavedId) {
  const Path obstacle = folders().data / "known_servers.json.new";
  // A folder with something in it stands where the new file would be written, so saving fails.
  writeFile(obstacle / "in the way", "");
  // The second call must fail too: an id that was made but not saved may not be handed out from
  // memory.
  for (int i = 0; i < 2; ++i) EXPECT_THROW(known_servers::idAt("https://x.example/"), std::runtime_error);
  std::filesystem::remove_all(obstacle);
  const std::string id = known_servers::idAt("https://x.example/");
  EXPECT_THAT(readFile(folders().data / "known_servers.json").value(), HasSubstr(id));
}

// With another id, the player would be a newcomer at a friend's server. His own needs no file.
TEST_F(KnownServersTest, DamagedFileIsNotReplaced) {
  const Path file = folders().data / "known_servers.json";
  const std::string key = keyOf(makePrivateKey()), url = known_servers::enter("game.example:9000/" + key),
                    id = known_servers::idAt(url), saved = readFile(file).value();
  // Tries an empty file and one cut in half. `enter` fails even though the key is typed, because
  // going on would mean a new id, while `last` just reports no server. The file's text must stay
  // as it was, so that it can still be mended.
  for (const std::string& damaged : {std::string(), saved.substr(0, saved.size() / 2)}) {
    writeFile(file, damaged);
    EXPECT_THROW(known_servers::enter("game.example:9000/" + key), std::runtime_error);
    EXPECT_THROW(known_servers::rememberOwn(key, 9000), std::runtime_error);
    EXPECT_EQ(known_servers::last(), "");
    EXPECT_EQ(readFile(file), damaged);
  }
  writeFile(file, saved);
  EXPECT_EQ(known_servers::idAt(known_servers::enter("game.example:9000/" + key)), id);
}
