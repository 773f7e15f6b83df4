#include "server/host.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <set>

#include "engine/base/bytes.h"
#include "engine/base/format.h"
#include "engine/net/server_key.h"
#include "server/game_server.h"

using namespace engine;

namespace {

// Returns the network card that leads to the router; empty if there is none.
std::string routerCard() {
  std::ifstream routes("/proc/net/route");
  std::string card, destination, rest;
  while (routes >> card >> destination && std::getline(routes, rest))
    if (destination == "00000000") return card;
  return "";
}

// Whether the card leads to other machines, as hardware and VPNs do. The bridges of containers and virtual machines
// don't.
bool leadsOutside(const ifaddrs& card) {
  const Path about = Path("/sys/class/net") / card.ifa_name;
  return std::filesystem::exists(about / "device") || std::filesystem::exists(about / "tun_flags") ||
         card.ifa_flags & IFF_POINTOPOINT || card.ifa_name == routerCard();
}

// Whether an IPv6 address changes within a day, or is about to go.
bool isTemporary(const in6_addr& address) {
  constexpr unsigned temporary = 0x01, deprecated = 0x20;  // the kernel's IFA_F_TEMPORARY and IFA_F_DEPRECATED
  const std::string digits = toLowerHex({reinterpret_cast<const char*>(&address), sizeof address});
  std::ifstream known("/proc/net/if_inet6");
  std::string number, index, prefix, scope, name;
  for (unsigned flags = 0; known >> number >> index >> prefix >> scope >> std::hex >> flags >> name;)
    if (number == digits) return flags & (temporary | deprecated);
  return false;
}

// Returns the address as text; empty if friends can't use it.
std::string written(const sockaddr* address) {
  char text[INET6_ADDRSTRLEN] = "";
  if (address->sa_family == AF_INET) {
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(address)->sin_addr, text, sizeof text);
    return text;
  }
  const in6_addr& number = reinterpret_cast<const sockaddr_in6*>(address)->sin6_addr;
  if (IN6_IS_ADDR_LINKLOCAL(&number) || isTemporary(number)) return "";
  inet_ntop(AF_INET6, &number, text, sizeof text);
  return format("[{0}]", text);
}

// Returns up to one IPv4 and one IPv6 address of each network card that leads to other machines.
std::vector<std::string> addresses() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return {};
  const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> kept(all, freeifaddrs);
  std::vector<std::string> found;
  std::set<std::pair<std::string, int>> cards;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
    const bool isUp = one->ifa_flags & IFF_UP && !(one->ifa_flags & IFF_LOOPBACK);
    if ((family != AF_INET && family != AF_INET6) || !isUp || !leadsOutside(*one)) continue;
    const std::string address = written(one->ifa_addr);
    if (!address.empty() && cards.emplace(one->ifa_name, family).second) found.push_back(address);
  }
  return found;
}

}  // namespace

std::string host::privateKey(GameServer& game) {
  constexpr const char* name = "private_key";
  if (!game.facts.find(name)) game.facts.save(name, makePrivateKey());
  return *game.facts.find(name);
}

std::string host::invitation(int port, const std::string& key, const std::string& dataOption) {
  std::string text;
  for (const std::string& address : addresses()) text += format("  ./run --server {0}:{1}/{2}\n", address, port, key);
  if (text.empty()) text = "  (this machine is in no network)\n";
  return "Friends play here with one of these commands:\n" + text +
         format(
             "From outside your network they need your router's public address in its place. The router must lead TCP\n"
             "port {0} to this machine, and a firewall must let it in.\n"
             "On this machine: ./run --server 127.0.0.1:{0}/{1}{2}\n",
             port, key, dataOption);
}
