#include "net/known_servers.h"

#include <stdexcept>

#include "engine/base/bytes.h"
#include "engine/base/format.h"
#include "engine/base/identity_file.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/json.h"
#include "engine/device/device.h"
#include "engine/net/address.h"
#include "engine/net/server_key.h"

using namespace engine;

namespace {

struct KnownServers {
  std::map<std::string, std::string> keys;  // by http::Address::place
  std::map<std::string, std::string> ids;   // this device's ids, by the server's key, or by its web address
  std::string own;                          // the key of the server whose accounts are in this data folder
  int ownPort = 0;                          // the port that it used last
  std::string last;                         // address of the third-party server that was used last
  FIELDS(keys, ids, own, ownPort, last)
};

Path file() { return folders().data / "known_servers.json"; }

KnownServers known() {
  KnownServers servers;
  readIdentityFile(file(), [&servers](const std::string& text) { return !fromJson(text, servers); });
  return servers;
}

// For hints that the player can do without. `enter` reports a damaged file.
KnownServers knownIfReadable() {
  try {
    return known();
  } catch (const std::runtime_error&) {
    return {};
  }
}

// Returns the name under which `ids` has a server. Earlier versions left out the folder of a web address, so several
// servers can share an id that they have stored.
std::string nameIn(const KnownServers& servers, const http::Address& server) {
  const std::string key = expectedKeyOf(server);
  if (!key.empty()) return key;
  const std::string name = server.place() + server.path;
  return !servers.ids.contains(name) && servers.ids.contains(server.place()) ? server.place() : name;
}

void save(const KnownServers& servers) {
  guarded("saving the known servers", [&] { writeFile(file(), toJson(servers)); });
}

// Removes the key from "game.example:9000/KEY" and returns it; empty if there is none. The address of a server with a
// certificate may end with a folder instead.
std::string cutKey(std::string& typed, bool hasCertificate) {
  const std::size_t slash = typed.rfind('/');
  if (slash == typed.npos) return "";
  const std::string last = typed.substr(slash + 1);
  const std::optional<std::string> key = readServerKey(last);
  if (!key && hasCertificate) return "";
  if (!key)
    throw std::invalid_argument("\"" + last +
                                "\" is no server's key. A key has 26 letters and digits. Please copy the " +
                                "whole address from the host's screen.");
  typed.resize(slash);
  return *key;
}

}  // namespace

std::string known_servers::enter(std::string typed) {
  typed = trimmed(typed);
  typed.erase(typed.find_last_not_of("/.,;:!?)\"'") + 1);  // punctuation copied from a letter or a chat
  const bool hasCertificate = typed.starts_with("https://");
  if (const std::size_t start = typed.find("://"); typed.starts_with("http") && start != typed.npos)
    typed.erase(0, start + 3);
  std::string key = cutKey(typed, hasCertificate);
  const std::optional<http::Address> address = http::Address::read("https://" + typed);
  if (!address || !address->query.empty())
    throw std::invalid_argument("\"" + typed + "\" is no server's address. It looks like 192.168.1.5:9000/KEY, " +
                                "game.example:9000/KEY or [2001:db8::5]:9000/KEY.");

  KnownServers servers = known();  // also if the key was typed, so that a damaged file is reported before the login
  if (key.empty() && !hasCertificate) key = servers.keys[address->place()];
  if (!key.empty()) expectedKeys()[address->place()] = key;
  if (!key.empty() || hasCertificate) return "https://" + typed;
  throw std::invalid_argument(
      format("The key of {0} is missing. Please copy the whole address from the host's "
             "screen: {0}/KEY. Only a server with a certificate needs none: https://{0}.",
             typed));
}

void known_servers::remember(const std::string& url) {
  const std::optional<http::Address> server = http::Address::read(url);
  if (!server) return;
  KnownServers servers = known();
  const std::string key = expectedKeyOf(*server);
  if (!key.empty()) servers.keys[server->place()] = key;
  if (key.empty() || key != servers.own) servers.last = key.empty() ? url : server->place();
  save(servers);
}

std::string known_servers::last() { return knownIfReadable().last; }

std::string known_servers::webNameOf(const http::Address& server) {
  const std::string name = nameIn(known(), server);
  return name == server.place() ? server.host : name;  // earlier versions called it by the host alone
}

std::string known_servers::idAt(const std::string& url) {
  const std::optional<http::Address> server = http::Address::read(url);
  if (!server) return "";
  KnownServers servers = known();
  std::string& id = servers.ids[nameIn(servers, *server)];
  if (!id.empty()) return id;
  id = newSecret();
  writeIdentityFile(file(), toJson(servers));
  return id;
}

// If the device has another id for the server, the player was a guest there before he got the server's data folder, and
// stays that guest.
bool known_servers::isOwn(const std::string& key) {
  const KnownServers servers = known();
  const auto id = servers.ids.find(key);
  return id == servers.ids.end() ? servers.own == key : id->second == device().facts.id;
}

void known_servers::rememberOwn(const std::string& key, int port) {
  KnownServers servers = known();
  // The server before may have moved. It still knows the player by the device's own id.
  if (!servers.own.empty() && servers.own != key) servers.ids.try_emplace(servers.own, device().facts.id);
  servers.own = key;
  servers.ownPort = port;
  save(servers);
}

std::string known_servers::ownAddress() {
  const KnownServers servers = knownIfReadable();
  return format("127.0.0.1:{0}/{1}", servers.ownPort, servers.own);
}
