// Simulated network faults, for tests, benchmarks and the tour.
#pragma once

#include <functional>
#include <string>

namespace engine::http {

struct NetworkFault {
  bool reachesServer = true;          // false: the request is never sent
  std::string error = {}, body = {};  // if one is set, it replaces the server's reply
  // Whether the reply may arrive now. http::busy() doesn't count requests whose reply is held back by this.
  std::function<bool()> isDue = {};
};

// `faults` is called for each new request. Without a function there are no faults.
void setNetworkFaults(std::function<NetworkFault(const std::string& address)> faults);

}  // namespace engine::http
