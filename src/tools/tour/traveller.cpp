#include "tools/tour/traveller.h"

#include <thread>

#include "app/game_end.h"
#include "app/game_master.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/factory_manager.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/data/json.h"
#include "engine/device/input.h"
#include "engine/draw/screen.h"
#include "engine/net/http.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "login/log_in_handler.h"
#include "net/credentials.h"
#include "rewards/result/result_ui_manager.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "server/sign_in.h"
#include "tools/tour/login_popups.h"
#include "tools/tour/stumbles.h"

using namespace engine;

namespace {

constexpr float longestWait = 400;  // seconds; more than a battle may take
constexpr auto longestSilence = std::chrono::seconds(30);

bool isLoading() {
  const GameObject panel = GameMaster::Instance()->LoadingPanel;
  return panel && panel->active();
}

// None outside a battle, and while one is loaded.
Ref<StageResourceManager> battle() {
  const Ref<FactoryManager> factory = FactoryManager::Instance();
  if (isLoading() || !factory) return nullptr;
  return factory->ResourceManager;
}

// At the server that the road leads to.
Credentials here() { return Credentials(deployment().patchServer + "/"); }

// The device of a guest who has played before.
void rememberGuest(const std::string& nickname, const std::string& guestId, const std::string& language) {
  SettingManager& settings = *SettingManager::Instance();
  settings.settingData.isLanguageChosen = settings.settingData.isAgreed = true;
  settings.settingData.id = nickname;
  here().setGuestId(guestId);
  for (const Lang::Language one : Lang::langValues)
    if (nameOf(one) == language) settings.settingData.local = one;
  settings.SaveSetting();
}

}  // namespace

Traveller::Traveller(App& app, GameServer* ownServer, std::string language, Path pictures)
    : app_(app),
      ownServer_(ownServer),
      language_(std::move(language)),
      nickname_(ownServer ? "Rowan" : "Rowan" + newSecret().substr(0, 5)),
      pictures_(std::move(pictures)) {
  if (ownServer) setWallClock([this] { return firstNoon() + skipped_.load() + fromSeconds(gameClock().realTime); });
  SettingManager::Instance()->setGraphic(2);  // all effects, whatever the machine
}

Traveller::~Traveller() { setWallClock({}); }

// Beginnings.

Traveller& Traveller::arrive(const Preparation& preparation) {
  arriveAmidPopups(preparation);
  closeLoginPopups(app_);
  return *this;
}

Traveller& Traveller::arriveAmidPopups(const Preparation& preparation) {
  const std::string guestId = newSecret();
  rememberGuest(nickname_, guestId, language_);
  const Preparation reader = [](Account& account) { account.language = int(SettingManager::Instance()->getLocal()); };
  const Preparation guest = reader + preparation + [&](Account& account) {
    account.proofs.guestId = digestOf(guestId);
    account.proofs.device = digestOf(here().device());
  };
  if (ownServer_)
    prepareAccount(nickname_, guest);
  else
    sendAccount(prepared::regular() + guest);
  // Another's server may have just what came with the program: then there is no download.
  const auto isThere = [] { return findShown("patchText/Yes") || findShown("TouchButton"); };
  openScene("GameStart").until([&] { return findShown("YesButton") || isThere(); });
  if (findShown("YesButton")) wait(1).look("unknown-server").go("YesButton").until(isThere);
  if (findShown("patchText/Yes")) goWhenPossible("patchText/Yes", 0);
  return goWhenPossible("TouchButton", 0).throughLoading();
}

void Traveller::sendAccount(const Preparation& preparation) {
  const GameTables tables(*PatchFiles(folders().offered).package("tables"));
  Account account = newAccount(nickname_, tables);
  preparation.applyTo(account, tables);
  const http::Request request =
      http::post(deployment().patchServer + LocalServer::accountPath, {{"account", toJson(account)}});
  until([&] { return request.done(); });
  if (request.status() == 403 || request.status() == 404)
    throw Stuck("its account needs a server that was started with --developer");
  did(request.error(), 0);
}

Traveller& Traveller::openScene(const std::string& name) {
  return did(loadScene(name) ? "" : "there is no scene " + name, 0);
}

Traveller& Traveller::restart() {
  LogInHandler::otp.clear();
  GameEnd::DestorySingletonAndGameStart();
  return *this;
}

// The hand.

Traveller& Traveller::go(const std::string& path, float seconds) { return did(press(path), seconds); }

Traveller& Traveller::goWhenPossible(const std::string& path, float seconds) {
  std::string problem;
  run([&] { return (problem = press(path)).empty(); }, longestWait);
  return did(problem, seconds);
}

Traveller& Traveller::type(const std::string& path, const std::string& text, float seconds) {
  return did(typeText(path, text), seconds);
}

Traveller& Traveller::drag(const std::string& path, Vec2 by, float seconds) {
  return did(engine::drag(path, by), seconds);
}

Traveller& Traveller::back(float seconds) {
  input().feedKeyDown(Key::Escape);
  input().feedKeyUp(Key::Escape);
  app_.frames(2);
  return wait(seconds);
}

Traveller& Traveller::hold(const std::string& path, float seconds) { return did(engine::hold(path), seconds); }

Traveller& Traveller::letGo(float seconds) {
  engine::letGo();
  return wait(seconds);
}

Traveller& Traveller::did(const std::string& problem, float seconds) {
  if (!problem.empty()) throw Stuck(problem);
  return wait(seconds);
}

// Waiting.

bool Traveller::run(const Condition& condition, float atMostSeconds) {
  const bool hasCome = app_.runUntil(
      [&] {
        keepPace();
        return condition();
      },
      atMostSeconds);
  HttpAgent::INIT_TIME_CHECK();  // a traveller is quicker than the throttles of requests allow
  return hasCome;
}

void Traveller::keepPace() const {
  if (!ownServer_ && !mayOutrunServer) std::this_thread::sleep_until(began_ + fromSeconds(gameClock().realTime));
}

Traveller& Traveller::wait(float seconds) {
  run([] { return false; }, seconds);
  return *this;
}

Traveller& Traveller::until(const Condition& condition, float thenSeconds) {
  return did(run(condition, longestWait) ? "" : "what it waits for never comes", thenSeconds);
}

Traveller& Traveller::untilShown(const std::string& path, float thenSeconds) {
  return did(run([&] { return bool(findShown(path)); }, longestWait) ? "" : path + " is never shown", thenSeconds);
}

Traveller& Traveller::hear(const Condition& condition, float thenSeconds) {
  const auto end = std::chrono::steady_clock::now() + longestSilence;
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) throw Stuck("what it listens for never comes");
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    keepPace();
    app_.frame();
  }
  return wait(thenSeconds);
}

Traveller& Traveller::untilLoading(float thenSeconds) {
  return did(run(isLoading, longestWait) ? "" : "nothing is loaded", thenSeconds);
}

Traveller& Traveller::throughLoading(float thenSeconds) {
  return untilLoading().until([] { return !isLoading(); }, thenSeconds);
}

Traveller& Traveller::awaitFight(float thenSeconds) {
  return until([] { return battle() && battle()->gameTimeManager->IsBattleStart(); }, thenSeconds);
}

Traveller& Traveller::awaitResult(float thenSeconds) {
  return until([] { return battle() && battle()->ResultUIManager && battle()->ResultUIManager->resultUiData; },
               thenSeconds);
}

// The eye.

Traveller& Traveller::look(const std::string& subject) {
  const Path file = Path(pictures_) += format("-{0:00}-{1}.png", ++taken_, subject);
  static const bool draws = !std::getenv("WITHOUT_PICTURES");
  if (draws) writeFile(file, encodePng(screen().picture()));
  for (const std::string& fault : stumblesInSight()) logWarning(file.string() + ": " + fault);
  return *this;
}

Traveller& Traveller::expect(bool isSo, const std::string& what) { return did(isSo ? "" : "not so: " + what, 0); }

// The server, which rests between requests.

GameServer& Traveller::ownServer() const {
  if (!ownServer_) throw NotWithThisServer("it needs the tour's own server");
  return *ownServer_;
}

Traveller& Traveller::passTime(TimeSpan span) {
  ownServer();
  skipped_ = skipped_.load() + span;
  return wait(0);
}

Traveller& Traveller::atServer(const std::function<void(GameServer&)>& change) {
  until([] { return !http::busy(); });
  change(ownServer());
  return *this;
}

Traveller& Traveller::prepareAccount(const std::string& nickname, const Preparation& preparation) {
  return atServer([&](GameServer& game) { preparation.applyAt(game, nickname); });
}
