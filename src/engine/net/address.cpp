/*
 * Splits a URL into parts and compares the results as servers. read() rejects unwanted characters,
 * lets libcurl parse the rest, then settles host and port. The other methods compare plain strings
 * and so rely on that normalized form.
 */
#include "engine/net/address.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

#include "engine/base/text.h"

namespace engine::http {

namespace {

bool isForbidden(char letter) { return letter <= ' ' || letter > '~' || letter == '@' || letter == '#'; }

const char* usualPort(const std::string& scheme) { return scheme == "https" || scheme == "wss" ? "443" : "80"; }

}  // namespace

std::optional<Address> Address::read(const std::string& text) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
  if (std::ranges::any_of(text, isForbidden)) return {};
  // The flag admits schemes that libcurl itself can't transfer, such as "wss" in a build without
  // web sockets.
  if (curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK) return {};
  const auto part = [&url](CURLUPart which) {
    char* found = nullptr;
    curl_url_get(url.get(), which, &found, 0);
    std::string value = found ? found : "";
    curl_free(found);
    return value;
  };
  Address address{lowerCase(part(CURLUPART_SCHEME)), lowerCase(part(CURLUPART_HOST)), part(CURLUPART_PORT),
                  part(CURLUPART_PATH), part(CURLUPART_QUERY)};
  // "game.example." becomes "game.example". A lone "." becomes empty, so the check for an empty
  // host must follow.
  if (address.host.ends_with('.')) address.host.pop_back();
  if (address.host.empty()) return {};
  if (address.port.empty()) address.port = usualPort(address.scheme);
  return address;
}

std::string Address::bareHost() const { return host.starts_with('[') ? host.substr(1, host.size() - 2) : host; }

// libcurl has normalized numeric hosts by now: "127.1" is "127.0.0.1".
bool Address::isThisMachine() const {
  // The digits and three dots keep a name such as "127.example.com" from passing as loopback.
  const bool isNumber = host.find_first_not_of("0123456789.") == host.npos && std::ranges::count(host, '.') == 3;
  return host == "localhost" || host == "[::1]" || host == "0.0.0.0" || (isNumber && host.starts_with("127."));
}

// Asked by "game.example:443", "localhost:8088" counts as the server itself; asked by
// "localhost:8088", "localhost:9000" doesn't.
bool Address::isItself(const Address& asked) const {
  return place() == asked.place() || (!asked.isThisMachine() && (host == asked.host || isThisMachine()));
}

std::string Address::server() const {
  const std::string name = isThisMachine() ? "localhost" : host;
  return port == usualPort(scheme) ? name : name + ":" + port;
}

}  // namespace engine::http
