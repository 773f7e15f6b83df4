/*
 * Gives a host what others need to connect: a private key kept among the game's stored facts, and
 * a text of instructions built from this machine's address, the port and the key. The address
 * comes from asking the system which route it would take, and a placeholder stands in when there
 * is none.
 */
#include "server/host.h"

#include <arpa/inet.h>
#include <sys/socket.h>

#include "engine/base/descriptor.h"
#include "engine/base/format.h"
#include "engine/net/server_key.h"
#include "server/game_server.h"

using namespace engine;

namespace {

// Returns this machine's address in its network; empty if it has no route to other networks.
std::string ownAddress() {
  // A datagram socket, because connecting one only fixes its route; a stream socket would try a
  // real handshake here.
  const Descriptor wire(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0));
  sockaddr_in other{AF_INET, htons(9), {inet_addr("192.0.2.1")}, {}}, own{};
  socklen_t size = sizeof own;
  // This sends nothing: it only makes the system choose the way to that address.
  if (connect(wire.number(), reinterpret_cast<const sockaddr*>(&other), sizeof other) != 0) return "";
  getsockname(wire.number(), reinterpret_cast<sockaddr*>(&own), &size);
  // inet_ntoa returns a buffer that a later call overwrites, so it is copied into the string at
  // once.
  return inet_ntoa(own.sin_addr);
}

}  // namespace

std::string host::privateKey(GameServer& game) {
  constexpr const char* name = "private_key";
  if (!game.facts.find(name)) game.facts.save(name, makePrivateKey());
  return *game.facts.find(name);
}

std::string host::invitation(int port, const std::string& key, const std::string& dataOption) {
  const std::string address = ownAddress();
  // This ends in its own line break because {4} is followed directly by the next sentence; when
  // empty, it leaves no blank line.
  const char* const explanation =
      address.empty() ? "ADDRESS is this machine's address in that network; `hostname -I` shows it.\n" : "";
  return format(
      "Friends in your network play here with\n"
      "  ./run --server {0}:{1}/{2}\n{4}"
      "From outside they need your router's public address in its place. The router must lead TCP port {1} to this\n"
      "machine, and a firewall must let it in.\n"
      "On this machine: ./run --server 127.0.0.1:{1}/{2}{3}\n",
      address.empty() ? "ADDRESS" : address, port, key, dataOption, explanation);
}
