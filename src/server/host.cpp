#include "server/host.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <memory>
#include <set>

#include "engine/base/format.h"
#include "engine/net/server_key.h"
#include "server/game_server.h"

using namespace engine;

namespace {

std::string written(const sockaddr* address) {
  char text[INET6_ADDRSTRLEN] = "";
  if (address->sa_family == AF_INET) {
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(address)->sin_addr, text, sizeof text);
    return text;
  }
  const in6_addr& number = reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr;
  if (IN6_IS_ADDR_LINKLOCAL(&number)) return "";
  inet_ntop(AF_INET6, &number, text, sizeof text);
  return format("[{0}]", text);
}

// One of each kind for each network card.
std::vector<std::string> addresses() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return {};
  const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> kept(all, freeifaddrs);
  std::vector<std::string> found;
  std::set<std::pair<std::string, int>> cards;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
    if ((family != AF_INET && family != AF_INET6) || !(one->ifa_flags & IFF_UP) || one->ifa_flags & IFF_LOOPBACK)
      continue;
    const std::string address = written(one->ifa_addr);
    if (!address.empty() && cards.emplace(one->ifa_name, family).second) found.push_back(address);
  }
  return found;
}

}  // namespace

std::string host::privateKey(GameServer& game) {
  constexpr const char* name = "private_key";
  if (!game.facts.find(name))  // earlier versions kept it in a file
    game.facts.save(name, readFile(game.data / "private_key.pem").value_or(makePrivateKey()));
  return *game.facts.find(name);
}

std::string host::invitation(int port, const std::string& key) {
  std::string text;
  for (const std::string& address : addresses()) text += format("  ./run --server {0}:{1}/{2}\n", address, port, key);
  if (text.empty()) text = "  (this machine is in no network)\n";
  return "Friends play here with one of these commands:\n" + text +
         format(
             "From outside your network they need your router's public address in its place. The router must lead TCP\n"
             "port {0} to this machine, and a firewall must let it in.\n"
             "On this machine: ./run --server 127.0.0.1:{0}/{1}\n",
             port, key);
}
