/*
 * Leads the client through a fixed series of screens in one process. The way is data: lists of
 * stations, each with a press, a condition, a time and perhaps a picture, which Traveller::travel
 * works through in order. Tour::play sets up the folders, the local server and the app, then runs
 * the lists one after the other. Most begin where the one before has left the game, so their order
 * matters, and the first failure ends the tour. Where the player hasn't come yet, helpers change
 * the game's state directly and then travel on.
 */
#include "tour.h"

#include <unistd.h>

#include "app/game_end.h"
#include "app/game_master.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/fx/game_time_manager.h"
#include "battle/setup/flow/stage_play_controller.h"
#include "battle/setup/loading/factory_manager.h"
#include "battle/setup/loading/map_json_manager.h"
#include "battle/setup/loading/placement_manager.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "data/player/user_record.h"
#include "engine/app/app.h"
#include "engine/base/random.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "net/login/log_in_handler.h"
#include "net/requests/start_requests.h"
#include "rewards/result/result_ui_manager.h"
#include "server/local_server.h"
#include "traveller.h"
#include "tutorial/talk_event.h"

using namespace engine;

namespace {

using Road = std::vector<Station>;

// Neither this nor battle() checks the instance, so conditions built on them belong after the
// start of a battle.
StageResourceManager& hub() { return *FactoryManager::Instance()->ResourceManager; }
StagePlayController& battle() { return *FactoryManager::Instance()->PlayController; }

bool isLoading() {
  // Without a panel nothing counts as loading.
  const GameObject panel = GameMaster::Instance()->LoadingPanel;
  return panel && panel->active();
}
// This is also true before loading has begun. After a press that starts loading, the roads
// therefore wait for isLoading first and for this, or a condition that includes it, second.
bool hasLoaded() { return !isLoading(); }
// True when a line stands there completely; without a talk box there is no line.
bool isLineSpoken() {
  const Ref<TalkEvent> box = findFirst<TalkEvent>();
  return box && !box->isTyping();
}
bool isFighting() { return hasLoaded() && hub().gameTimeManager->IsBattleStart(); }
bool isWalkingOn() { return battle().isScroll; }
// Not an exact comparison, so a later wave counts as well.
bool isSecondWave() { return battle().wave() >= 2; }
bool isBossAnnounced() { return hub().bossAppearUI && hub().bossAppearUI->active(); }
bool isOver() { return battle().isOver; }
bool hasResult() { return hasLoaded() && hub().ResultUIManager->resultUiData; }

// A station without a press: it waits for the condition, then for the seconds, and then the
// picture is taken. The condition is a plain function pointer, so it can't capture anything.
Station when(bool (*until)(), float seconds, const char* picture = nullptr) {
  return {.seconds = seconds, .picture = picture, .until = until};
}

// From the first start over the download to the login.
Road firstStart(const std::string& language) {
  // Built on each call, as the second press names the language; roads without such a press are
  // constants.
  return {
      {"", 0.4f},
      {"Languages/" + language, 0.1f, "language"},
      {"popupLang/Ok", 1, "name"},
      {"", 3, "download"},
      {"Words/Begin", 0.6f, "quiz"},
      {"Left answer", 0.6f},
      {"Right answer", 0.6f},
      {"Left answer", 0.6f},
      {"Left answer", 0.6f, "votes"},
      {"Bookmarks/homeButton", 0.6f, "hero"},
      {"Bookmarks/Tips", 0.6f},
      {"patchText/Yes", 0.7f, "patching"},
      {"End/Stay", 3, "ready"},
      {"End/PatchAndStartButton", 0.4f},
  };
}

// A newcomer agrees, plays as a guest, gives a name, and is in the lobby.
const Road firstLogin = {
    {"Use/Read", 0.8f, "terms"},
    {"Body/Close", 0.2f},
    {"ToggleUse"},
    {"ToggleInfo", 0.2f, "agreement"},
    {"Agree", 0.2f, "account"},
    {"JoinSelect/Body/Guest", 1.2f, "guest"},
    {"YesButton", 0.5f},
    {.press = "inputCreateId", .seconds = 0.2f, .picture = "nickname", .text = "Rowan"},
    {.press = "CreateIdBtn", .seconds = 0.5f, .picture = "loading", .until = isLoading},
    when(hasLoaded, 1.5f, "lobby"),
};

// The first stage, with another line-up: its first part, and at once the second.
const Road firstDay = {
    {"Battles/World", 1, "world-map"},
    {"Stages/Stage1", 1, "stage"},
    {"LineupButton", 1, "line-up"},
    {"Infos/Slot3", 0.3f},
    {"Content/maren", 0.3f},
    {"Content/maren", 0.7f},
    {"FormationButton", 0.7f, "formations"},
    {"BackButton", 1.5f},
    {.press = "BattleButton", .seconds = 0.5f, .picture = "loading-stage", .until = isLoading},
    when(isLineSpoken, 0.2f, "story"),
    when(isFighting, 3, "battle"),
    {"BattleSlot2", 0.3f, "hero-information"},
    {"CloseInfoButton"},
    when(isWalkingOn, 1.5f, "section-move"),
    when(isOver, 2.2f, "victory"),
    when(hasResult, 4, "result"),
    {.press = "startButton", .until = isLoading},
    when(hasResult, 4),
    {.press = "homeButton", .until = isLoading},
    when(hasLoaded, 1.5f, "home-again"),
};

// All is there already, and the player is logged in without a touch. The stage goes on where it stopped: to its boss.
// Then the next one is begun, paused, and left.
const Road secondDay = {
    {"", 1, "second-start"},
    {"", 2.7f, "log-in"},
    when(isLoading, 0),
    when(hasLoaded, 1.5f),
    {"Battles/World", 1},
    {"Stages/Stage1", 1},
    {.press = "BattleButton", .until = isLoading},
    when(hasResult, 4, "stage-completed"),
    {.press = "exitButton", .until = isLoading},
    when(hasLoaded, 1.5f, "stage-won"),
    {"Tabs/Next", 1.5f, "next-stage"},
    {.press = "BattleButton", .until = isLoading},
    when(isFighting, 2),
    {"BattleMenu/Right/Setup", 0.5f},
    {"StopButton", 0.6f, "pause"},
    {"EndButton", 0.5f, "leave"},
    {.press = "Buttons/YesButton", .until = isLoading},
    when(hasLoaded, 1),
};

// The same stage once more, lost for lack of time.
bool runOutOfTime(Traveller& traveller) {
  // Begins at the view to which secondDay has led back after leaving the battle, where
  // BattleButton can be pressed at once.
  if (!traveller.travel(Road{{.press = "BattleButton", .until = isLoading}, when(isFighting, 2)})) return false;
  // Set only when the fight is on. The 0.1 seconds are meant to run out within the next station's
  // 0.3, after which the line about the time is awaited.
  hub().gameTimeManager->SetTimeLimit(0.1f);
  return traveller.travel(Road{{"", 0.3f},
                               when(isLineSpoken, 0, "time-over"),
                               when(hasResult, 3, "defeat"),
                               {.press = "homeButton", .until = isLoading},
                               when(hasLoaded, 1.5f)});
}

// Begins in the lobby, to which runOutOfTime has returned with homeButton.
const Road sideRooms = {
    {"Plug", 5, "guide"},
    {"FocusArea", 1.5f},
    {"Menu/Heroes", 1, "blank-page"},
    {"BackButton", 1},
    {"EtcButtons/Setup", 0.6f, "options-account"},
    {"Tabs/Sound", 0.2f, "options-sound"},
    {"Tabs/Graphic", 0.2f, "options-graphics"},
    {"Tabs/Push", 0.2f, "options-notices"},
    {"Tabs/Language", 0.2f, "options-languages"},
    {"Head/Close", 0.6f},
};

// Hands the game a StageStart that is filled in here with just the stage and its part, instead of
// pressing through the map. It doesn't wait, so the caller has to wait for isLoading and then for
// isFighting.
void enter(int stage, int part) {
  StageStart yes;
  yes.stage_id = stage;
  yes.stage_now = part;
  GameMaster::Instance()->Started(yes);
}

// There are no raids yet, so their boss comes into a stage.
void summon(int boss) {
  // Needs a running battle, as hub() and its placement manager are used. The boss's id and the
  // kind of scene are set first, so that they are in place when the mob is created.
  UserRecord::Instance()->SummonID = boss;
  GameMaster::Instance()->LoadedScene = GameMaster::WARISLAND_SUMMON;
  hub().placementmanager->InitMobObject({.ID = boss, .S = 1, .PX = 15, .PZ = 9, .RY = 270}, 0, nullptr);
  hub().after(0.2f, [] { StageAIHandler::MoveMobs(); });
}

// What lies further on than the tour's player has come. The server hears nothing of these battles.
bool lookAhead(Traveller& traveller) {
  constexpr int raidBoss = 9400;
  enter(5, 4);
  if (!traveller.travel(
          Road{when(isLoading, 0), when(isFighting, 0), when(isBossAnnounced, 1, "boss"), {"", 9, "boss-fight"}}))
    return false;
  // The boss fight may still be on here. If isLoading weren't awaited first, isFighting could be
  // true at once, for the old battle.
  enter(6, 1);
  if (!traveller.travel(Road{when(isLoading, 0), when(isFighting, 0), when(isSecondWave, 4, "waves")})) return false;

  enter(2, 1);
  if (!traveller.travel(Road{when(isLoading, 0), when(isFighting, 0)})) return false;
  summon(raidBoss);
  return traveller.travel(Road{{"", 4, "boss-with-parts"}});
}

// One box of each kind.
Road boxes(const std::string& language) {
  return {
      {"Languages/" + language, 0.1f},
      {"Kinds/Message", 0.5f, "box-message"},
      {"OkButton", 0.3f},
      {"Kinds/Question", 0.5f, "box-question"},
      {"YesButton", 0.3f},
      {"Kinds/For today", 0.5f, "box-today"},
      {"NoButton", 0.3f},
      {"Kinds/Text", 0.5f, "box-text"},
      {"YesButton", 0.3f},
      {"Kinds/Price", 0.5f, "box-price"},
      {"NoButton", 0.3f},
      {"Kinds/Not enough", 0.5f, "box-lack"},
      {"OkButton", 0.3f},
      {"Kinds/Operators", 0.5f, "box-news"},
      {"RewardButton", 0.3f},
      {"Kinds/Mail", 0.5f, "box-mail"},
      {"RewardButton", 0.3f},
      {"Kinds/Notice", 0.6f, "box-notice"},
  };
}

// As a program that starts anew.
void restart() {
  // This is static and would outlive the singletons, so the new start would find what the old one
  // has left.
  LogInHandler::otp.clear();
  GameEnd::DestorySingletonAndGameStart();
}

// A device on which the game was never played, and the way back to the real one.
class NewDevice {
 public:
  // The members are initialised before this body runs, so folders_ and deployment_ hold the values
  // from before the change. Only data and cache are moved; the other folders stay as they are.
  NewDevice() {
    folders().data = root_ / "data";
    folders().cache = root_ / "cache";
  }
  ~NewDevice() {
    std::filesystem::remove_all(root_);
    folders() = folders_;
    deployment() = deployment_;
    LogInHandler::otp.clear();
  }

 private:
  // The process id keeps tours apart that run side by side.
  const Path root_ = std::filesystem::temp_directory_path() / ("tour-" + std::to_string(getpid()));
  const Folders folders_ = folders();
  const Deployment deployment_ = deployment();
};

}  // namespace

bool Tour::play() const {
  // Declared first and thus destroyed last: the app and the server are gone before the temporary
  // folder is removed and the old settings return.
  const NewDevice device;
  const LocalServer server(LocalServer::everything(packages), 0);
  // Has to be set before GameStart is loaded; NewDevice puts the old deployment back.
  deployment().patchServer = server.address();
  App app({.mode = RunMode::Offscreen, .width = width});
  Traveller traveller(app, pictures);
  seedRandom(1);

  if (!loadScene("GameStart")) return false;
  SettingManager::Instance()->setGraphic(2);  // all effects, whatever the machine
  if (!traveller.travel(firstStart(language)) || !traveller.travel(firstLogin) || !traveller.travel(firstDay))
    return false;
  restart();
  if (!traveller.travel(secondDay) || !runOutOfTime(traveller) || !traveller.travel(sideRooms) || !lookAhead(traveller))
    return false;
  // lookAhead ends in the middle of a battle without leaving it, so the battle's resources are
  // removed here before another scene is loaded.
  destroy(GameMaster::Instance()->battleResource);
  if (!loadScene("Boxes") || !traveller.travel(boxes(language))) return false;
  return loadScene("Records") && traveller.travel(Road{{"Languages/" + language, 0.5f, "received"}});
}
