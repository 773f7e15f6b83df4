// Simulated network faults, for tests, benchmarks and the tour.
#pragma once

#include <functional>
#include <string>

namespace engine::http {

struct NetworkFault {
  bool reachesServer = true;          // whether the request reaches the server
  std::string error = {}, body = {};  // if one is set, it replaces the server's reply
  std::function<bool()> isDue = {};   // whether the reply may arrive; until then http::busy() doesn't count the request
};

// `faults` is called for each new request. Without a function there are no faults.
void setNetworkFaults(std::function<NetworkFault(const std::string& address)> faults);

}  // namespace engine::http
