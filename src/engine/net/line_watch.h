// So that a client soon finds out when a line has died without a word, as after a change of network. Else whoever waits
// would learn it after minutes.
#pragma once

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace engine {

inline void watchLine(int socket) {
  // While nothing is under way, the other end is asked again and again. Two questions in a row may get lost.
  constexpr int yes = 1, pause = 3;            // seconds
  constexpr unsigned longestSilence = 10'000;  // milliseconds until what was sent is confirmed, or a question answered
  setsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &yes, sizeof yes);
  setsockopt(socket, IPPROTO_TCP, TCP_KEEPIDLE, &pause, sizeof pause);
  setsockopt(socket, IPPROTO_TCP, TCP_KEEPINTVL, &pause, sizeof pause);
  setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &longestSilence, sizeof longestSilence);
}

}  // namespace engine
