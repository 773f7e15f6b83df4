#include "tour/random_input.h"

#include <cmath>

#include "app/game_master.h"
#include "core/tables/lang.h"
#include "core/tables/missing_text.h"
#include "core/ui/popup_message.h"
#include "engine/app/quit.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/press.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "heroes/combine/hold_gauge.h"
#include "lobby/ui_view_manager.h"
#include "tour/account_differences.h"
#include "tour/unreliable_network.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

constexpr const char* neverPressed[] = {"Mid/Panel/End", "Logout"};
constexpr const char* towardBattle[] = {"/Battles/", "/WarIsland/Button", "/Stages/", "/BattleButton", "/WarIsland/To"};
// These buttons are pressed less often, because otherwise each screen would be left at once.
constexpr const char* wayOut[] = {"BackButton", "Close", "Cancel", "Return", "Skip"};
constexpr int stepsAway = 150;     // maximum number of steps before it returns to the lobby
constexpr int triesForHome = 400;  // one second each, enough for any battle to end
constexpr int percentOfSprees = 5;
constexpr float battleSeconds = 120;
constexpr int stepsAfterBattle = 15;
constexpr std::size_t deedsKept = 12;
// Factor for the weight of empty text fields; without it, whole forms would never be filled in.
constexpr double appealOfBlanks = 4;
// Lower limit of a control's novelty, which falls with each use. Some screens need many presses, such as a tutorial.
constexpr double leastNovelty = 0.2;

const std::string typedTexts[] = {"",
                                  " ",
                                  "Rowan",
                                  "Readers of the margin",
                                  "7",
                                  "-1",
                                  "270405",  // a date
                                  "99999999999999999999",
                                  "{0} {1 %s %n",
                                  "<b><color=#f00>ink</size>",
                                  "\"a\",'b';\\ ../&x=1",
                                  "잉크 墨水 ñ 🙂",
                                  "one\ntwo",
                                  std::string(600, 'W')};

bool takesPointer(const SceneObject& object) {
  if (const Ref<Control> control = object.get<Control>()) return control->isUsable();
  if (const Ref<HoldGauge> gauge = object.get<HoldGauge>()) return gauge->usable();
  return std::ranges::any_of(object.components(), [](const auto& component) {
    const auto& handlers = component->info().handlers;
    return component->activeAndEnabled() && (handlers.press || handlers.click || handlers.drag);
  });
}

// Returns the first of three points of the object that is visible and not covered; nullopt if none is.
std::optional<Vec2> pointOn(const SceneObject& object) {
  if (!object.rectangle()) return {};
  const Rect area = object.rectangle()->area();
  const Vec2 edge = canvasSize() / 2.f;
  for (const Vec2& share : {Vec2(0.5f, 0.5f), Vec2(0.1f, 0.9f), Vec2(0.9f, 0.1f)}) {
    const Vec2 point(object.toWorld({area.x + share.x * area.width, area.y + share.y * area.height, 0}));
    if (std::abs(point.x) >= edge.x || std::abs(point.y) >= edge.y) continue;
    if (const GameObject there = elementAt(point); there && there->isWithin(object)) return point;
  }
  return {};
}

bool isBlank(const SceneObject& object) {
  const Ref<TextInput> field = object.get<TextInput>();
  return field && field->text().empty();
}

// Returns the object's path without numbers, so that the rows of a list are of the same kind.
std::string kindOf(const SceneObject& object) {
  std::string path = object.path();
  std::erase_if(path, [](char letter) { return letter >= '0' && letter <= '9'; });
  return path;
}

bool hasAny(const std::string& path, const auto& words) {
  return std::ranges::any_of(words, [&](const auto& word) { return path.find(word) != path.npos; });
}

bool isLoading() { return !GameMaster::Instance()->isLoadingComplete; }

bool isHome() {
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (!views || !views->IsMain() || views->IsChangingView() || isLoading()) return false;
  const GameObject door = findShown("Battles/World");
  return door && pointOn(*door);
}

void warnOfText(std::string_view key) { logWarning("there is no text " + std::string(key)); }

}  // namespace

RandomInput::RandomInput(TourDriver& player, std::uint64_t seed, std::vector<std::string> keptOff)
    : player_(player),
      dice_(seed),
      keptOff_(std::move(keptOff)),
      listener_(addLogListener([this](std::string_view text, std::string_view where, LogLevel level) {
        if (level != LogLevel::Log && !UnreliableNetwork::explains(text))
          find(std::string(text) + " (" + std::string(where) + ")");
      })),
      previousHandler_(std::exchange(whenTextIsMissing, warnOfText)) {
  keptOff_.insert(keptOff_.end(), std::begin(neverPressed), std::end(neverPressed));
}

RandomInput::~RandomInput() {
  whenTextIsMissing = previousHandler_;
  removeLogListener(listener_);
}

bool RandomInput::play(int steps, UnreliableNetwork* network) {
  for (const int last = steps_ + steps; steps_ < last;) {
    if (network) network->isBad = true;
    seeksBattle_ = dice_.chance(40);
    for (const int turn = std::min(last, steps_ + dice_.between(10, stepsAway)); steps_ < turn;) step();
    if (std::exchange(seeksBattle_, false)) playOn();
    if (network) network->isBad = false;
    if (!findWayHome()) {
      find("no way out of this screen");
      return false;
    }
    if (!network) compareAccounts();
  }
  return true;
}

bool RandomInput::restart() {
  note("restart");
  try {
    player_.logInAgain();
  } catch (const TourDriver::Stuck& problem) {
    find(std::string("the next start fails: ") + problem.what());
    return false;
  }
  if (!findWayHome()) {
    find("no way into the lobby");
    return false;
  }
  compareAccounts();
  return true;
}

void RandomInput::step() {
  ++steps_;
  const int draw = dice_.between(1, 100);
  if (draw <= (seeksBattle_ ? 1 : 3))
    back();
  else if (draw <= 10)
    touchAnywhere();
  else if (const std::optional<Target> target = choose())
    dice_.chance(percentOfSprees) ? useAllOf(target->kind) : use(*target);
  else
    player_.wait(1);
  pause();
}

// Lets a running battle go on for `battleSeconds`. Otherwise the return to the lobby would nearly always end battles
// before their result.
void RandomInput::playOn() {
  if (UIViewManager::Instance()) return;
  player_.wait(battleSeconds);
  for (int i = 0; i < stepsAfterBattle; ++i) step();
}

// Returns to the lobby by the back key and by random presses, because in some screens the key only asks a question or
// does nothing. Logins, tutorials and conquests can only be passed by presses, so the key is seldom used there.
bool RandomInput::findWayHome() {
  for (int tries = 0; tries < triesForHome; ++tries) {
    if (isHome()) return true;
    ++steps_;
    if (takeQuit()) {
      note("start the program again");
      player_.restart().wait(1);
    }
    const bool isLed = activeSceneName() == "GameStart" || TutorialManager::Instance()->isPlayTutorial() ||
                       GameMaster::Instance()->LoadedScene == GameMaster::CONQUEST;
    if (dice_.chance(isLed ? 5 : 60))
      back();
    else if (const std::optional<Target> target = choose())
      use(*target);
    else
      touchAnywhere();
    player_.wait(1);
  }
  return false;
}

void RandomInput::compareAccounts() {
  player_.wait(1).atServer([this](GameServer& game) {
    if (!isHome()) return;
    for (const std::string& difference : accountDifferences(game)) find(difference);
  });
}

// ---- Choice

bool RandomInput::isKeptOff(const GameObject& object) const { return object && hasAny(object->path(), keptOff_); }

std::vector<RandomInput::Target> RandomInput::targets() const {
  std::vector<Target> found;
  for (const Ref<Canvas>& canvas : canvasesInOrder())
    canvas->object().visit(SceneObject::Search::ActiveOnly, [&](const SceneObject& object) {
      const std::optional<Vec2> point = takesPointer(object) ? pointOn(object) : std::nullopt;
      if (const GameObject there = point ? elementAt(*point) : nullptr; there && !isKeptOff(there))
        found.push_back({there, *point, kindOf(object)});
      return false;
    });
  return found;
}

double RandomInput::interestIn(const std::string& kind) const {
  if (seeksBattle_ && hasAny(kind, towardBattle)) return 5;
  const auto times = tried_.find(kind);
  const double novelty = times == tried_.end() ? 3 : std::max(1.0 / times->second, leastNovelty);
  return novelty * (inReach_.contains(kind) ? 1 : 5) / (hasAny(kind, wayOut) ? 4 : 1);
}

// Chooses a control at random, weighted by its interest. In one pass, each control takes the place of the one chosen
// before with a probability of its weight divided by the sum of weights so far.
std::optional<RandomInput::Target> RandomInput::choose() {
  const std::vector<Target> all = targets();
  std::map<std::string, int> alike;
  for (const Target& target : all) ++alike[target.kind];
  std::optional<Target> chosen;
  double sum = 0;
  for (const Target& target : all) {
    const double appeal = isBlank(*target.object) ? appealOfBlanks : 1;
    const double weight = appeal * interestIn(target.kind) / std::sqrt(alike[target.kind]);
    if (dice_.fraction() * (sum += weight) < weight) chosen = target;
  }
  inReach_.clear();
  for (const auto& [kind, count] : alike) inReach_.insert(kind);
  return chosen;
}

Vec2 RandomInput::anyPoint() {
  return canvasSize() * Vec2{float(dice_.fraction()) - 0.5f, float(dice_.fraction()) - 0.5f};
}

// ---- Steps, which all go through engine::input() like a player's

void RandomInput::use(const Target& target) {
  ++tried_[target.kind];
  if (const Ref<PopupMessage> box = target.object->getInParents<PopupMessage>()) boxes_.insert(box->Desc->text());
  const int draw = dice_.between(1, 100);
  const bool isForHolding = bool(target.object->getInParents<HoldGauge>());
  const bool isForPresses = target.object->getInParents<Control>() && !target.object->getInParents<Slider>();
  const bool drags = draw <= (isForPresses || isForHolding ? 6 : 50), holds = draw > (isForHolding ? 20 : 92);
  note((drags ? "drag " : holds ? "hold " : "press ") + target.object->path());
  const Vec2 by = drags ? anyPoint() * 0.6f : Vec2(0);
  touch(target.point, by, holds ? 2.5f : 0);
  if (as<TextInput>(selectedControl())) return type();
  if (drags || holds || !dice_.chance(8) || elementAt(target.point) != target.object) return;
  note("and again");
  touch(target.point, by, 0);
}

// Uses every target of that kind, e.g. ticks all rows of a list.
void RandomInput::useAllOf(const std::string& kind) {
  for (const Target& target : targets())
    if (target.kind == kind && target.object) use(target);
}

void RandomInput::touchAnywhere() {
  const Vec2 point = anyPoint();
  const GameObject there = elementAt(point);
  if (isKeptOff(there)) return;
  note("touch " + (there ? there->path() : "the ground"));
  touch(point, dice_.chance(30) ? anyPoint() * 0.6f : Vec2(0), 0);
}

void RandomInput::touch(Vec2 from, Vec2 by, float seconds) {
  constexpr int moves = 4;
  input().feedPointerDown(canvasPixel(from));
  player_.app().frame();
  player_.wait(seconds);
  for (int move = 1; move <= moves && by != Vec2(0); ++move) {
    input().feedPointerMove(canvasPixel(from + by * (float(move) / moves)));
    player_.app().frame();
  }
  input().feedPointerUp(canvasPixel(from + by));
  player_.app().frame();
}

void RandomInput::type() {
  // The popup that resets the account asks for this word.
  const bool isAsked = selectedControl()->object().getInParents<PopupMessage>() && dice_.chance(50);
  const std::string newText = isAsked ? Lang::MSG("Reset") : format("Reader{0}", dice_.between(1, 99999));
  const int choice = isAsked ? int(std::size(typedTexts)) : dice_.between(0, int(std::size(typedTexts)));
  const std::string& text = choice == std::size(typedTexts) ? newText : typedTexts[choice];
  note("type " + text.substr(0, 30));
  if (dice_.chance(75)) strike({Key::Control, Key('a')});  // replaces the old text
  input().feedText(text);
  player_.app().frame();
  if (!dice_.chance(40)) return;
  note("Enter");
  strike({Key::Enter});
}

void RandomInput::strike(std::initializer_list<Key> keys) {
  for (const Key key : keys) input().feedKeyDown(key);
  player_.app().frame();
  for (const Key key : keys) input().feedKeyUp(key);
  player_.app().frame();
}

void RandomInput::back() {
  note("back");
  player_.back(0);
}

// Waits for a random time, often too short for a screen to change. Waits longer in a battle that it has sought.
void RandomInput::pause() {
  const int draw = dice_.between(1, 100);
  const bool watches = seeksBattle_ && !UIViewManager::Instance();
  const float usual = watches ? 3 : 0.5f, longest = watches ? 60 : 2;
  player_.wait(draw <= 25 ? 0 : draw <= 45 ? 0.15f : draw <= 85 ? usual : longest);
}

// ---- Report

void RandomInput::note(const std::string& deed) {
  lastDeeds_.push_back(format("    {0}: {1}\n", steps_, deed));
  if (lastDeeds_.size() > deedsKept) lastDeeds_.pop_front();
}

void RandomInput::find(const std::string& what) {
  Finding& finding = findings_[what];
  if (finding.times++ > 0) return;
  finding.step = steps_;
  for (const std::string& deed : lastDeeds_) finding.after += deed;
}

std::string RandomInput::report() const {
  std::string text;
  for (const auto& [what, finding] : findings_)
    text += format("{0}\n  {1} times, first in step {2}, after\n{3}", what, finding.times, finding.step, finding.after);
  return text;
}
