#include "net/known_servers.h"

#include <algorithm>
#include <stdexcept>

#include "core/base/file_in_output.h"
#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/base/format.h"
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

// Removes the key from "game.example:9000/KEY" and returns it; empty if there is none. Only a server with a certificate
// can have a folder in its place.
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

  if (key.empty()) key = known()[address->place()].key;
  if (!key.empty()) expectedKeys()[address->place()] = key;
  if (!key.empty() || hasCertificate) return "https://" + typed;
  if (!address->isThisMachine())
    throw std::invalid_argument(
        format("The key of {0} is missing. Please copy the whole address from the host's "
               "screen: {0}/KEY. Only a server with a certificate needs none: https://{0}.",
               typed));
  // "localhost" can lead to another server on IPv6.
  return "http://" + (address->host == "localhost" ? "127.0.0.1:" + address->port : typed);
}

void known_servers::remember(const std::string& url) {
  if (url.starts_with("https")) idAt(url);
}

std::string known_servers::idAt(const std::string& url) {
  const std::optional<http::Address> server = http::Address::read(url);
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
