#include "net/known_servers.h"

#include <algorithm>
#include <stdexcept>

#include "core/base/file_in_output.h"
#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/json.h"
#include "engine/net/address.h"
#include "engine/net/server_key.h"

using namespace engine;

namespace {

struct KnownServer {
  std::string key;  // empty if the server has a certificate
  std::string id;   // this device's there
  FIELDS(key, id)
  bool operator==(const KnownServer&) const = default;
};
using Servers = std::map<std::string, KnownServer>;  // by http::Address::place
constexpr const char* own = "own";                   // the server in this data folder, wherever it is reached

Path file() { return folders().data / "known_servers.json"; }

Servers known() {
  Servers servers;
  const std::optional<std::string> text = readText(file());
  if (const JsonError error = text ? fromJson(*text, servers) : JsonError()) {
    FileInOutput::setAside(file().filename(), error.text);
    return {};
  }
  return servers;
}

void save(const Servers& servers) {
  guarded("saving the known servers", [&] { writeFile(file(), toJson(servers)); });
}

// What stands behind the last "/", if it is a key. One that has lost a letter on the way must not pass for a folder.
std::optional<std::string> cutKey(std::string& typed) {
  const std::size_t slash = typed.rfind('/');
  if (slash == typed.npos || typed.substr(0, slash).ends_with(":/")) return std::nullopt;
  const std::string last = typed.substr(slash + 1);
  const std::optional<std::string> key = readServerKey(last);
  if (!key && last.size() > 16 && last.find_first_of(".-_") == last.npos)
    throw std::invalid_argument("\"" + last + "\" is no server's key. That has 26 letters and digits.");
  if (key) typed.resize(slash);
  return key;
}

}  // namespace

std::string known_servers::enter(std::string typed) {
  typed = trimmed(typed);
  typed.erase(typed.find_last_not_of("/.,;:!?)\"'") + 1);  // what a letter or a chat has put behind it
  const std::optional<std::string> key = cutKey(typed);
  std::string url = typed.find("://") == typed.npos ? "http://" + typed : typed;
  std::optional<http::Address> address = http::Address::read(url);
  // Beyond this machine all is encrypted.
  if (address && address->scheme == "http" && (key || !address->isThisMachine()))
    address = http::Address::read(url = "https" + url.substr(4));
  if (!address || !address->scheme.starts_with("http") || !address->query.empty())
    throw std::invalid_argument("\"" + typed + "\" is no server's address. It looks like 192.168.1.5:9000, " +
                                "game.example:9000 or [2001:db8::5]:9000, with the server's key behind a slash.");
  // That name can lead to two servers, of which the player's own is this one. A certificate is for the name alone.
  if (address->scheme == "http" && address->host == "localhost")
    url = "http://127.0.0.1:" + address->port + address->path;
  url.erase(url.find_last_not_of('/') + 1);  // paths are put behind it

  const Servers servers = known();
  if (const auto found = servers.find(address->place()); key || found != servers.end())
    trust(url, key ? *key : found->second.key);
  return url;
}

void known_servers::trust(const std::string& address, const std::string& key) {
  if (const std::optional<http::Address> server = http::Address::read(address)) expectedKeys()[server->place()] = key;
}

void known_servers::remember(const std::string& address) {
  if (address.starts_with("https")) idAt(address);
}

std::string known_servers::idAt(const std::string& address) {
  const std::optional<http::Address> server = http::Address::read(address);
  if (!server) return "";
  const std::string key = expectedKeyOf(*server);
  Servers servers = known();
  KnownServer& here = servers[server->place()];
  const KnownServer before = here;
  const auto same = std::ranges::find_if(
      servers, [&](const auto& other) { return !key.empty() && other.second.key == key && !other.second.id.empty(); });
  if (same != servers.end())
    here.id = same->second.id;
  else if (here.id.empty() || (!here.key.empty() && here.key != key))  // another server has the address now
    here.id = newSecret();
  here.key = key;
  if (here != before) save(servers);
  return here.id;
}

bool known_servers::isOwn(const std::string& key) { return known()[own].key == key; }

void known_servers::rememberOwn(const std::string& key) {
  Servers servers = known();
  if (std::exchange(servers[own].key, key) != key) save(servers);
}
