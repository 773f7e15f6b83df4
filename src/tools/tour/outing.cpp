/*
 * Sets up an unused device in a temporary folder, a server within this process if no patch server
 * is configured, the offscreen client and the traveller who plays it. The folders and the
 * deployment are shared settings, so they are set before the server and the client are made. The
 * destructor takes things down in an order that respects who still uses whom.
 */
#include "tools/tour/outing.h"

#include <unistd.h>

#include "core/base/deployment.h"
#include "engine/base/random.h"
#include "engine/net/passage.h"
#include "engine/net/server_key.h"
#include "engine/scene/clock.h"
#include "net/credentials.h"
#include "server/game_server.h"
#include "server/host.h"

using namespace engine;

Outing::Outing(const std::string& language, int width, const Path& pictures, std::uint64_t seed, Road::Server server)
    : device_(std::filesystem::temp_directory_path() / ("tour-" + std::to_string(getpid()))) {
  // The folder is named by the process id, so tours that run side by side don't share it. What an
  // earlier process with the same id left is removed.
  std::filesystem::remove_all(device_);
  folders().data = device_ / "data";
  folders().cache = device_ / "cache";
  deployment().developerLogin = false;
  if (deployment().patchServer.empty()) {
    setWallClock(Traveller::firstNoon);  // the server's rivals live in that time, too
    PatchFiles offered(folders().offered);
    const std::string privateKey = server == Road::Friends ? host::privateKey(folders().data / "server") : "";
    if (!privateKey.empty()) offered.key = keyOf(privateKey);
    game_ = LocalServer::gameFor(offered);
    game_->dice = Dice(seed);
    // Follows Date::utcNow, so moving that date also moves the server's stopwatch.
    game_->stopwatch = [] { return toSeconds(Date::utcNow() - Traveller::firstNoon()); };
    server_.emplace(LocalServer::everything(offered, game_), 0, LocalServer::WithoutPort::Throw, privateKey)
        .welcomeClient();
    if (server == Road::Friends) {
      // Without an own server, `own_` is created below, as at somebody else's.
      Credentials::ownServer.clear();
      deployment().patchServer.replace(0, 4, "https");
    }
  }
  if (Credentials::ownServer.empty()) own_.emplace(folders().offered);
  app_.emplace(AppOptions{.mode = RunMode::Offscreen, .width = width, .patience = std::chrono::seconds(60)});
  seedRandom(seed);
  traveller_.emplace(*app_, game_.get(), language, pictures);
  http::setPassage([this](const std::string&) {
    traveller_->keepPace();
    return http::Passage();
  });
}

Outing::~Outing() {
  // The passage captures `this` and uses the traveller, so it goes first.
  http::setPassage({});
  server_.reset();  // it reads the traveller's calendar
  traveller_.reset();
  app_.reset();
  game_.reset();
  std::filesystem::remove_all(device_);
}
