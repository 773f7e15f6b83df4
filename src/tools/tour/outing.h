// All that a traveller needs: a device on which the game was never played, the client offscreen and, unless the
// deployment names one, a server of its own. A process makes one outing.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/data/own_packages.h"
#include "server/local_server.h"
#include "tools/tour/road.h"
#include "tools/tour/traveller.h"

class Outing {
 public:
  // The seed is that of the client's and the server's luck.
  Outing(const std::string& language, int width, const engine::Path& pictures, std::uint64_t seed = 1,
         Road::Server server = Road::Own);
  ~Outing();

  Traveller& traveller() { return *traveller_; }

 private:
  const engine::Path device_;
  std::shared_ptr<GameServer> game_;
  std::optional<LocalServer> server_;
  std::optional<engine::OwnPackages> own_;  // at somebody else's
  std::optional<engine::App> app_;
  std::optional<Traveller> traveller_;
};
