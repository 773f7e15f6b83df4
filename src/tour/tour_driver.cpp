#include "tour/tour_driver.h"

#include <thread>

#include "app/game_end.h"
#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/game_time_manager.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "core/ui/popup.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/device/input.h"
#include "engine/draw/screen.h"
#include "engine/net/http.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"
#include "login/log_in_handler.h"
#include "net/credentials.h"
#include "rewards/result/result_ui_manager.h"
#include "server/game_server.h"
#include "server/sign_in.h"

using namespace engine;

namespace {

constexpr float longestWait = 400;  // seconds; more than a battle may take
constexpr auto longestSilence = std::chrono::seconds(30);

bool isLoading() {
  const GameObject panel = GameMaster::Instance()->LoadingPanel;
  return panel && panel->active();
}

// nullptr outside a battle, and while one is loading.
Ref<StageResourceManager> hub() { return isLoading() ? nullptr : battle::hub(); }

Credentials credentials() { return Credentials(deployment().patchServer + "/"); }

// Prepares the settings of a device on which a guest has played before.
void rememberGuest(const std::string& nickname, const std::string& language) {
  SettingManager& settings = *SettingManager::Instance();
  settings.IsSettingData = true;
  settings.settingData.id = nickname;
  credentials().setGuestId(credentials().device());
  for (const Lang::Language one : Lang::langValues)
    if (nameOf(one) == language) settings.settingData.local = one;
  settings.SaveSetting();
}

}  // namespace

void closeLoginPopups(App& app) {
  constexpr int mostPopups = 20;
  constexpr float untilTheNext = 0.5f;  // seconds
  for (int closed = 0; closed < mostPopups; ++closed) {
    app.runFor(untilTheNext);
    if (!PopupManager::Instance()->ClosePopup()) return;
  }
  logError("the popups of the login never end");
}

std::vector<std::string> layoutFaults() {
  std::vector<std::string> faults = faultsInSight();
  // In battles, gauges, numbers and texts follow their units, even beyond the edge of the picture.
  std::erase_if(faults, [](const std::string& fault) {
    return fault.find("/StageUI/") != fault.npos && fault.ends_with("sticks out of the picture");
  });
  return faults;
}

TourDriver::TourDriver(App& app, GameServer& server, std::string language, Path pictures)
    : app_(app), server_(server), language_(std::move(language)), pictures_(std::move(pictures)) {
  setWallClock([this] { return firstNoon() + skipped_.load() + fromSeconds(sharedRealTime()); });
  SettingManager::Instance()->setGraphic(2);  // all effects, even on a slow machine
}

TourDriver::~TourDriver() { setWallClock({}); }

// ---- Start and login

TourDriver& TourDriver::arrive(const Preparation& preparation) {
  arriveAmidPopups(preparation);
  closeLoginPopups(app_);
  return *this;
}

TourDriver& TourDriver::arriveAmidPopups(const Preparation& preparation) {
  rememberGuest(nickname(), language_);
  const Preparation reader = [](Account& account) { account.language = int(SettingManager::Instance()->getLocal()); };
  prepareAccount(nickname(), reader + preparation).atServer([](GameServer& game) {
    game.proofs.save(digestOf(credentials().device()), {nickname(), true});
  });
  openScene("GameStart").until([] { return findShown("patchText/Yes") || findShown("TouchButton"); });
  if (findShown("patchText/Yes")) goWhenPossible("patchText/Yes", 0);
  return goWhenPossible("TouchButton", 0).throughLoading();
}

TourDriver& TourDriver::openScene(const std::string& name) {
  return did(loadScene(name) ? "" : "there is no scene " + name, 0);
}

TourDriver& TourDriver::restart() {
  LogInHandler::otp.clear();
  GameEnd::DestorySingletonAndGameStart();
  return *this;
}

TourDriver& TourDriver::logInAgain() { return restart().goWhenPossible("TouchButton", 0).throughLoading(); }

// ---- Input

TourDriver& TourDriver::go(const std::string& path, float seconds) { return did(press(path), seconds); }

TourDriver& TourDriver::goWhenPossible(const std::string& path, float seconds) {
  std::string problem;
  run([&] { return (problem = press(path)).empty(); }, longestWait);
  return did(problem, seconds);
}

TourDriver& TourDriver::type(const std::string& path, const std::string& text, float seconds) {
  return did(typeText(path, text), seconds);
}

TourDriver& TourDriver::drag(const std::string& path, Vec2 by, float seconds) {
  return did(engine::drag(path, by), seconds);
}

TourDriver& TourDriver::back(float seconds) {
  input().feedKeyDown(Key::Escape);
  input().feedKeyUp(Key::Escape);
  app_.frames(2);
  return wait(seconds);
}

TourDriver& TourDriver::hold(const std::string& path, float seconds) { return did(engine::hold(path), seconds); }

TourDriver& TourDriver::letGo(float seconds) {
  engine::letGo();
  return wait(seconds);
}

TourDriver& TourDriver::did(const std::string& problem, float seconds) {
  if (!problem.empty()) throw Stuck(problem);
  return wait(seconds);
}

// ---- Waiting

bool TourDriver::run(const Condition& condition, float atMostSeconds) {
  const bool hasCome = app_.runUntil(condition, atMostSeconds);
  HttpAgent::INIT_TIME_CHECK();  // scripts press more quickly than the throttles of requests allow
  return hasCome;
}

TourDriver& TourDriver::wait(float seconds) {
  run([] { return false; }, seconds);
  return *this;
}

TourDriver& TourDriver::until(const Condition& condition, float thenSeconds) {
  return did(run(condition, longestWait) ? "" : "what it waits for never comes", thenSeconds);
}

TourDriver& TourDriver::untilShown(const std::string& path, float thenSeconds) {
  return did(run([&] { return bool(findShown(path)); }, longestWait) ? "" : path + " is never shown", thenSeconds);
}

TourDriver& TourDriver::awaitMessage(const Condition& condition, float thenSeconds) {
  const auto end = std::chrono::steady_clock::now() + longestSilence;
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) throw Stuck("what it listens for never comes");
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    app_.frame();
  }
  return wait(thenSeconds);
}

TourDriver& TourDriver::untilLoading(float thenSeconds) {
  return did(run(isLoading, longestWait) ? "" : "nothing is loaded", thenSeconds);
}

TourDriver& TourDriver::throughLoading(float thenSeconds) {
  return untilLoading().until([] { return !isLoading(); }, thenSeconds);
}

TourDriver& TourDriver::awaitFight(float thenSeconds) {
  return until([] { return hub() && hub()->gameTimeManager->IsBattleStart(); }, thenSeconds);
}

TourDriver& TourDriver::awaitResult(float thenSeconds) {
  return until([] { return hub() && hub()->ResultUIManager && hub()->ResultUIManager->resultUiData; }, thenSeconds);
}

// ---- Pictures

TourDriver& TourDriver::look(const std::string& subject) {
  const Path file = Path(pictures_) += format("-{0:00}-{1}.png", ++taken_, subject);
  if (!pictures_.empty()) writeFile(file, encodePng(screen().picture()));
  for (const std::string& fault : layoutFaults()) logWarning(file.string() + ": " + fault);
  return *this;
}

TourDriver& TourDriver::expect(bool isSo, const std::string& what) { return did(isSo ? "" : "not so: " + what, 0); }

// ---- Server

TourDriver& TourDriver::passTime(TimeSpan span) {
  skipped_ = skipped_.load() + span;
  return wait(0);
}

TourDriver& TourDriver::atServer(const std::function<void(GameServer&)>& change) {
  until([] { return !http::busy(); });
  change(server_);
  return *this;
}

TourDriver& TourDriver::prepareAccount(const std::string& nickname, const Preparation& preparation) {
  return atServer([&](GameServer& game) { preparation.applyAt(game, nickname); });
}
