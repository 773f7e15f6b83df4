// Enables TCP keepalive: a dead connection, as after a change of network, is noticed within seconds instead of minutes.
#pragma once

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace engine {

inline void enableKeepalive(int socket) {
  constexpr int yes = 1, interval = 3;  // seconds between probes of an idle connection; two in a row may get lost
  constexpr unsigned timeout = 10'000;  // milliseconds until sent data, or a probe, must be acknowledged
  setsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &yes, sizeof yes);
  setsockopt(socket, IPPROTO_TCP, TCP_KEEPIDLE, &interval, sizeof interval);
  setsockopt(socket, IPPROTO_TCP, TCP_KEEPINTVL, &interval, sizeof interval);
  setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &timeout, sizeof timeout);
}

}  // namespace engine
