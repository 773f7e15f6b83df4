// Environment of a TourDriver: a device on which the game was never played, the client without a window, and a server.
// At most one per process.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/data/own_packages.h"
#include "server/local_server.h"
#include "tour/flash_watch.h"
#include "tour/tour_driver.h"

class TourProcess {
 public:
  enum Server { Own, Friends };  // a friend's server has a key, and its connections are encrypted

  // `seed` is for the random numbers of the client and the server. Pictures are saved as TourDriver does.
  TourProcess(const std::string& language, int width, const engine::Path& pictures, std::uint64_t seed = 1,
              Server server = Own);
  ~TourProcess();

  TourDriver& driver() { return *driver_; }

 private:
  const engine::Path device_;
  std::shared_ptr<GameServer> game_;
  std::optional<LocalServer> server_;
  std::optional<engine::OwnPackages> own_;  // only with a friend's server
  FlashWatch flashes_;
  std::optional<engine::App> app_;
  std::optional<TourDriver> driver_;
};
