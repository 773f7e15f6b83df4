// Plays through the game like a new player: how long the start takes, and the time to draw a frame of the lobby, the
// world map, a result and a battle.
#include <sys/resource.h>

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "bench.h"
#include "core/base/deployment.h"
#include "crowd.h"
#include "engine/data/draw_ahead.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "frames.h"
#include "rewards/result/result_ui_manager.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tour/tour_driver.h"
#include "tour/tutorial_driver.h"

using namespace engine;

namespace {

const Path folder = std::filesystem::temp_directory_path() / "bench-road";
constexpr float longestWait = 400;  // seconds; outlasts a battle

void await(App& app, const std::string& what, const std::function<bool()>& condition) {
  if (!app.runUntil(condition, longestWait)) throw std::runtime_error("the road ends before " + what);
}

// Presses the controls, each as soon as it can be pressed.
void tap(App& app, std::initializer_list<const char*> paths) {
  for (const char* const path : paths) {
    await(app, path, [path] { return press(path).empty(); });
    app.runFor(1);
  }
}

// True once the loading panel has faded away.
bool isInLobby() { return activeSceneName() == "UIFlow" && GameMaster::Instance()->isLoadingComplete; }

bench::FrameTimes drawnFor(App& app, float seconds) {
  return bench::drawnWhile(app, [end = gameClock().realTime + seconds] { return gameClock().realTime < end; });
}

void playFirstDay() {
  App app({.mode = RunMode::Offscreen});
  loadScene("GameStart");
  SettingManager::Instance()->setGraphic(2);
  tap(app, {"Languages/eng", "popupLang/Ok", "patchText/Yes", "ToggleUse", "ToggleInfo", "Agree",
            "JoinSelect/Body/Guest", "YesButton"});
  await(app, "the nickname", [] { return typeText("inputCreateId", "Rowan").empty(); });
  await(app, "the nickname's button", [] { return press("CreateIdBtn").empty(); });
  screen().picture();  // a window has drawn the start scene long before
  double longest = 0;
  std::optional<bench::Stopwatch> watch(std::in_place);
  await(app, "the lobby", [&] {
    screen().picture();
    longest = std::max(longest, watch->milliseconds());
    watch.emplace();
    return isInLobby();
  });
  bench::figure("road.lobby_load_longest_frame", longest, "ms", "<=100");
  followTutorial(app);
  closeLoginPopups(app);
  bench::figure("road.lobby_frame", drawnFor(app, 10).median(), "ms", "<=8");

  tap(app, {"Battles/World"});
  bench::figure("road.world_map_frame", drawnFor(app, 10).median(), "ms", "<=8");

  tap(app, {"Stages/Stage1", "BattleButton"});
  await(app, "the result", [] { return bool(findFirst<ResultUIManager>()); });
  bench::figure("road.result_frame", drawnFor(app, 10).median(), "ms", "<=12");
}

// Measures from the start of the fight, while the pictures of units and effects are being drawn for the first time.
void measureBattle() {
  const bench::EndlessBattle battle(20, RunMode::Offscreen);
  const bench::FrameTimes frames = drawnFor(*battle.app, 60);
  bench::figure("road.battle_frame", frames.median(), "ms", "<=12");
  bench::figure("road.battle_frame_99", frames.percentile(99), "ms", "<=25");
}

// Measures the start for a returning player. Runs in a process of its own, with the real clock and an invisible window.
void comeBack(int port) {
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  const LocalServer server(LocalServer::everything(folders().offered), port);
  server.useForClient();
  App app({.mode = RunMode::Window});
  loadScene("GameStart");
  await(app, "the touch", [] { return press("TouchButton").empty(); });
  await(app, "the lobby", isInLobby);
  constexpr double waits = 6.7;  // the logo, the touch panel, the lobby's panel and their fades
  bench::figure("road.start_beyond_waits", bench::secondsSinceStart() - waits, "s", "<=0.6");
}

// Returns a server that measures the length of battles by the game's clock. By the real one it would refuse them as too
// short.
std::shared_ptr<GameServer> gameAtBenchsPace() {
  const std::shared_ptr<GameServer> game = LocalServer::gameFor(folders().offered);
  game->stopwatch = [] { return gameClock().realTime; };
  return game;
}

}  // namespace

int main(int count, char** arguments) {
  const engine::DrawingAhead ahead;  // draws pictures ahead, as a window does
  folders().data = folder / "data";
  folders().cache = folder / "cache";
  if (count > 1) {
    comeBack(std::stoi(arguments[1]));
    return 0;
  }

  std::filesystem::remove_all(folder);
  auto server = std::make_unique<LocalServer>(LocalServer::everything(folders().offered, gameAtBenchsPace()), 0);
  const int port = server->port();  // used again by `comeBack`, because packages are cached by their address
  server->useForClient();
  playFirstDay();
  measureBattle();
  bench::figure("road.memory", bench::mostMegabytesHeld(), "MB", "<=300");
  server.reset();
  const int failed = std::system(format("'{0}' {1}", arguments[0], port).c_str());
  std::filesystem::remove_all(folder);
  return failed ? 1 : 0;
}
