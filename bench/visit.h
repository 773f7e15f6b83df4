// The whole client with a server of its own and the tour's traveller, on a device that has never played.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "core/base/deployment.h"
#include "engine/data/draw_ahead.h"
#include "engine/ui/press.h"
#include "frames.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tools/tour/traveller.h"

namespace bench {

class Visit {
 public:
  explicit Visit(const std::string& name) : folder(std::filesystem::temp_directory_path() / ("bench-" + name)) {
    std::filesystem::remove_all(folder);
    engine::folders().data = folder / "data";
    engine::folders().cache = folder / "cache";
    const PatchFiles offered(engine::folders().offered);
    game = LocalServer::gameFor(offered);
    server.emplace(LocalServer::everything(offered, game), 0);
    server->welcomeClient();
    app.emplace(engine::AppOptions{.mode = engine::RunMode::Offscreen});
    traveller.emplace(*app, game.get(), "eng", folder);
  }
  ~Visit() {
    server.reset();  // it reads the traveller's calendar
    traveller.reset();
    app.reset();
    std::filesystem::remove_all(folder);
  }

  Traveller& player() { return *traveller; }

 private:
  const engine::DrawingAhead ahead;  // as in a window
  const engine::Path folder;
  std::shared_ptr<GameServer> game;
  std::optional<LocalServer> server;
  std::optional<engine::App> app;
  std::optional<Traveller> traveller;
};

// The first frame includes the press.
inline double slowestAfter(engine::App& app, const std::string& button, int frames = 60) {
  const auto pressAtFirst = [&button](int frame) {
    if (frame > 0) return;
    if (const std::string problem = engine::press(button); !problem.empty()) throw Traveller::Stuck(problem);
  };
  return drawnFrames(app, frames, pressAtFirst).longest();
}

}  // namespace bench
