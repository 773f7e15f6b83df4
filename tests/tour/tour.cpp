#include "tour.h"

#include <unistd.h>

#include "core/game_end.h"
#include "core/game_master.h"
#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"
#include "net/log_in_handler.h"
#include "net/start_requests.h"

using namespace engine;

namespace {

struct Station {
  const char* press;  // what leads there; none when the game goes on by itself
  float seconds;      // until what is to be seen is there
  const char* picture = nullptr;
  const char* text = nullptr;  // is typed there
};

// From the first start to the hand-over.
constexpr Station firstStart[] = {
    {"", 0.4f, "01-language.png"},
    {"Languages/eng", 0},
    {"popupLang/Ok", 1, "02-name.png"},
    {"", 3, "03-download.png"},
    {"Words/Begin", 0.6f, "04-quiz.png"},
    {"Left answer", 0.6f},
    {"Right answer", 0.6f},
    {"Left answer", 0.6f},
    {"Left answer", 0.6f, "05-votes.png"},
    {"Bookmarks/homeButton", 0.6f, "06-hero.png"},
    {"Bookmarks/Tips", 0.6f},
    {"patchText/Yes", 0.7f, "07-patching.png"},
    {"End/Stay", 3, "08-ready.png"},
    {"End/PatchAndStartButton", 0.4f},
};

// A newcomer agrees, plays as a guest, gives a name, and is in the lobby.
constexpr Station firstLogin[] = {
    {"Use/Read", 0.8f, "09a-terms.png"},
    {"Body/Close", 0.2f},
    {"ToggleUse", 0},
    {"ToggleInfo", 0.2f, "09b-agreement.png"},
    {"Agree", 0.2f, "09c-account.png"},
    {"JoinSelect/Body/Guest", 1.2f, "09d-guest.png"},
    {"YesButton", 0.5f},
    {.press = "inputCreateId", .seconds = 0.2f, .picture = "09e-nickname.png", .text = "Rowan"},
    {"CreateIdBtn", 6},
};

// All is there already, and the player is logged in without a touch.
constexpr Station secondStart[] = {
    {"", 1, "10-second-start.png"},
    {"", 3.2f, "11-log-in.png"},
};

// The lobby, one of its views, and back.
constexpr Station lobby[] = {
    {"", 2.2f, "12-loading.png"},
    {"", 4, "13-lobby.png"},
    {"Menu/Heroes", 1, "14-view.png"},
    {"BackButton", 1},
};

// A stage, and out of it again.
constexpr Station stage[] = {
    {"", 0.5f, "15-loading-stage.png"},
    {"", 2, "16-stage.png"},
    {"BattleMenu/Right/Setup", 0.5f, "17-battle-settings.png"},
    {"EndButton", 0.5f, "18-leave.png"},
    {"Buttons/YesButton", 5, "19-world.png"},
};

constexpr Station settings[] = {
    {"EtcButtons/Setup", 0.6f, "30-account.png"}, {"Tabs/Sound", 0.2f, "31-sound.png"},
    {"Tabs/Graphic", 0.2f, "32-graphics.png"},    {"Tabs/Push", 0.2f, "33-notices.png"},
    {"Tabs/Language", 0.2f, "34-languages.png"},  {"Head/Close", 0.6f},
};

// One box of each kind.
constexpr Station boxes[] = {
    {"Kinds/Message", 0.5f, "20-message.png"},   {"OkButton", 0.3f},
    {"Kinds/Question", 0.5f, "21-question.png"}, {"YesButton", 0.3f},
    {"Kinds/For today", 0.5f, "22-today.png"},   {"NoButton", 0.3f},
    {"Kinds/Text", 0.5f, "23-text.png"},         {"YesButton", 0.3f},
    {"Kinds/Price", 0.5f, "24-price.png"},       {"NoButton", 0.3f},
    {"Kinds/Not enough", 0.5f, "25-lack.png"},   {"OkButton", 0.3f},
    {"Kinds/Operators", 0.5f, "26-news.png"},    {"RewardButton", 0.3f},
    {"Kinds/Mail", 0.5f, "27-mail.png"},         {"RewardButton", 0.3f},
    {"Kinds/Notice", 0.6f, "28-notice.png"},
};

// What the player received.
constexpr Station records[] = {
    {"Languages/eng", 0.5f, "29-received.png"},
};

bool travel(App& app, std::span<const Station> road, const Path& pictures) {
  for (const Station& station : road) {
    if (*station.press) {
      if (const std::string why = station.text ? typeText(station.press, station.text) : press(station.press);
          !why.empty()) {
        logError("the tour is stuck at " + std::string(station.press) + ": " + why);
        return false;
      }
    }
    app.runFor(station.seconds);
    if (!station.picture) continue;
    writeFile(pictures / station.picture, encodePng(screen().picture()));
    for (const std::string& fault : faultsInSight()) logWarning(station.picture + (": " + fault));
  }
  return true;
}

}  // namespace

NewDevice::NewDevice() : root_(std::filesystem::temp_directory_path() / ("tour-" + std::to_string(getpid()))) {
  folders().data = root_ / "data";
  folders().cache = root_ / "cache";
}

NewDevice::~NewDevice() { std::filesystem::remove_all(root_); }

bool playTour(App& app, const Path& folder) {
  seedRandom(1);  // the same pictures each time
  if (!loadScene("GameStart") || !travel(app, firstStart, folder) || !travel(app, firstLogin, folder)) return false;
  LogInHandler::otp.clear();  // as in a program that starts anew
  GameEnd::DestorySingletonAndGameStart();
  if (!travel(app, secondStart, folder) || !travel(app, lobby, folder) || !travel(app, settings, folder)) return false;
  // What the server will say once the world map can ask for a battle.
  StageStart yes;
  yes.stage_id = yes.stage_now = 1;
  GameMaster::Instance()->Started(yes);
  if (!travel(app, stage, folder)) return false;
  if (!loadScene("Boxes") || !travel(app, boxes, folder)) return false;
  return loadScene("Records") && travel(app, records, folder);
}
