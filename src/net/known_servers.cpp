#include "net/known_servers.h"

#include <stdexcept>

#include "core/base/file_in_output.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/json.h"
#include "engine/net/address.h"
#include "engine/net/server_key.h"

using namespace engine;

namespace {

using Keys = std::map<std::string, std::string>;  // by http::Address::place

Path noteOfKeys() { return folders().data / "known_servers.json"; }

Keys rememberedKeys() {
  Keys keys;
  const std::optional<std::string> note = readText(noteOfKeys());
  if (const JsonError error = note ? fromJson(*note, keys) : JsonError()) {
    FileInOutput::setAside(noteOfKeys().filename(), error.text);
    return {};
  }
  return keys;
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

  const Keys remembered = rememberedKeys();
  if (const auto known = remembered.find(address->place()); key || known != remembered.end())
    trust(url, key ? *key : known->second);
  return url;
}

void known_servers::trust(const std::string& address, const std::string& key) {
  if (const std::optional<http::Address> server = http::Address::read(address)) expectedKeys()[server->place()] = key;
}

void known_servers::remember(const std::string& address) {
  const std::optional<http::Address> server = http::Address::read(address);
  if (!server || server->scheme != "https") return;
  const std::string key = expectedKeyOf(*server);  // empty: it has a certificate
  Keys keys = rememberedKeys();
  if (const auto [known, isNew] = keys.try_emplace(server->place(), key);
      !isNew && std::exchange(known->second, key) == key)
    return;
  guarded("remembering a server's key", [&] { writeFile(noteOfKeys(), toJson(keys)); });
}
