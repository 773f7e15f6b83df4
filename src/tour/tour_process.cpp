#include "tour/tour_process.h"

#include <unistd.h>

#include "core/base/deployment.h"
#include "engine/base/random.h"
#include "engine/net/server_key.h"
#include "net/credentials.h"
#include "net/known_servers.h"
#include "server/game_server.h"
#include "server/host.h"
#include "tour/unreliable_network.h"

using namespace engine;

TourProcess::TourProcess(const std::string& language, int width, const Path& pictures, std::uint64_t seed,
                         Server server)
    : device_(std::filesystem::temp_directory_path() / ("tour-" + std::to_string(getpid()))) {
  std::filesystem::remove_all(device_);
  folders().data = device_ / "data";
  folders().cache = device_ / "cache";
  setWallClock(TourDriver::firstNoon);  // also used for the server's rivals, created below

  const PatchFiles offered(folders().offered);
  game_ = LocalServer::gameFor(offered);
  const std::string privateKey = server == Friends ? host::privateKey(*game_) : "";
  game_->dice = Dice(seed);
  game_->stopwatch = [] { return toSeconds(Date::utcNow() - TourDriver::firstNoon()); };
  server_.emplace(LocalServer::everything(offered, game_), 0, LocalServer::WithoutPort::Throw, privateKey);
  server_->useForClient();
  if (server == Friends) {
    Credentials::ownServer.clear();
    std::string& address = deployment().patchServer;
    address = known_servers::enter(address.substr(address.find("://") + 3) + '/' + keyOf(privateKey));
    own_.emplace(folders().offered);
  }

  AppOptions options{.mode = RunMode::Offscreen, .width = width, .patience = std::chrono::seconds(60)};
  options.afterDrawing = [this] {
    if (!UnreliableNetwork::exists()) flashes_.look();  // a failed request may take back at once what it has shown
  };
  app_.emplace(options);
  seedRandom(seed);
  driver_.emplace(*app_, *game_, language, pictures);
}

TourProcess::~TourProcess() {
  server_.reset();  // first, as it reads the driver's calendar
  driver_.reset();
  app_.reset();
  game_.reset();
  std::filesystem::remove_all(device_);
}
