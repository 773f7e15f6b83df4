#include "tutorial/tutorial_manager.h"

#include <algorithm>

#include "app/game_master.h"
#include "battle/hud/battery_saving_manager.h"
#include "core/assets/resources.h"
#include "core/base/interruptions.h"
#include "core/sound/sound_manager.h"
#include "core/ui/ignore_clicks.h"
#include "data/player/user_data.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "engine/ui/spotlight.h"
#include "heroes/inventory/mod_view.h"
#include "lobby/ui_view_manager.h"
#include "services/firebase_manager.h"
#include "tutorial/tutorial_canvas.h"
#include "tutorial/tutorial_requests.h"

using namespace engine;

REGISTER(TutorialManager)

namespace {

[[maybe_unused]] const int telling =
    registerMoment(Moment::Lesson, [] { return TutorialManager::Instance()->isPlayTutorial(); });

constexpr float shortestDelay = 0.001f;  // seconds

bool isGuide(const TutorialScript& step) { return nameOf(step.sort).starts_with("GUIDE_"); }

bool isLobbyAtRest() {
  const Ref<UIViewManager> views = UIViewManager::Instance();
  return !views || !views->IsChangingView();
}

// Whether the step's battle hasn't started although it was requested. The server may refuse the battle, and no callback
// reports that. False while the request is pending: it blocks presses, but not those on the tutorial's overlay.
bool isBattleStillToStart(const TutorialScript& step) {
  using enum TutorialScript::SELECT;
  const GameMaster& master = *GameMaster::Instance();
  return (step.select == WORLD_NORMAL_BATTLE || step.select == LEAGUE_BATTLE_START ||
          step.select == LEAGUE_BATTLE_START_GOLD_OK) &&
         master.LoadedScene == GameMaster::UIFLOW && master.isLoadingComplete && !IgnoreClicks::isOn();
}

// Whether the step begins with a delay, in which the player sees the result of the previous one, such as an upgrade's
// effect.
bool hasShowBefore(int stepId) {
  const TableRow<TutorialScript> step = TutorialScript::GET(stepId);
  return step && step->screen_before_time > shortestDelay;
}

// Whether the step needs no press, because it shows nothing, or asks for a mod although the slot is filled or the
// player has none left.
bool endsByItself(const TutorialScript& step) {
  if (step.select != TutorialScript::SELECT::MOD_EQUIP) return step.isSilent();
  const Ref<ModView> mods = findFirst<ModView>();
  return !mods || mods->isSlotFilled() || UserData::Instance()->GetAllMods().empty();
}

void complete(TutorialScript::SORT sort) {
  TutorialInfo& record = TutorialManager::tutorialInfo;
  if (!record.isTutorialSort(sort)) record.complete_tutorial.push_back(sort);
}

}  // namespace

int TutorialManager::getActiveTutorialID() {
  const std::vector<int>& pending = tutorialInfo.play_tutorial;
  return pending.empty() ? 0 : std::ranges::min(pending);
}

void TutorialManager::SetActiveTutorialID(int nowID, int nextID) {
  std::vector<int>& pending = tutorialInfo.play_tutorial;
  const auto step = std::ranges::find(pending, nowID);
  if (step == pending.end()) return;
  if (nextID == 0)
    pending.erase(step);
  else
    *step = nextID;
}

void TutorialManager::EndTutorialLogin() {
  complete(SORT::FIRST_LOGIN);
  SetActiveTutorialID(TutorialScript::LAST_TUTORIAL_ID(), 0);
  ActionGoImageUpdate();
}

void TutorialManager::EndTutorial(int stepId) {
  const TableRow<TutorialScript> last = TutorialScript::GET(stepId);
  if (!last) return;
  complete(last->sort);
  std::erase_if(tutorialInfo.play_tutorial, [&last](int id) {
    const TableRow<TutorialScript> step = TutorialScript::GET(id);
    return step && step->sort == last->sort;
  });
  UserData::Instance()->UpdateData();  // refreshes the lobby, as the tutorial may have opened a feature
}

bool TutorialManager::isPlayTutorial() const {
  return isPause || (tutorialCanvas && tutorialCanvas->object().active());
}

// Ignored while a step presses a button or starts: that button's own guide must not replace the step.
void TutorialManager::goGuideTutorialSort(SORT sort, const std::vector<std::string>& texts) {
  if (isActing || isPlay) return;
  guideSort = sort;
  paramList = texts;
  goTutorialIndex(int(sort));
}

void TutorialManager::CheckEventTutorial(SORT sort) {
  if (isPlayTutorial() || isCompleteTutorialSort(sort)) return;
  std::vector<int>& pending = tutorialInfo.play_tutorial;
  if (std::ranges::count(pending, int(sort)) == 0) pending.push_back(int(sort));
}

void TutorialManager::goEventTutorial() {
  if (isPlayTutorial() || !IsEventTutorial()) return;
  if (BatterySavingManager::Instance()->IsSavingMode()) BatterySavingManager::Instance()->SetMode(false);
  goTutorialIndex(getActiveTutorialID());
}

void TutorialManager::goTutorialIndex(int id) {
  if (isPlay) return;
  const TableRow<TutorialScript> step = TutorialScript::GET(id);
  if (!step) {
    if (id != 0) logWarning("the tutorial has no step " + std::to_string(id));
    SetActiveTutorialID(id, 0);  // an unknown step would block the tutorials queued behind it
    close(false);
    return goEventTutorial();
  }

  if (!tutorialCanvas)
    tutorialCanvas = copy(Resources::Load<SceneObject>("TutorialCanvas"), object())->get<TutorialCanvas>();
  tutorialCanvas->open(*step);
  isPlay = true;
  tutorialScript = step;
  sendTutorialPacketNumber = 0;
  UserData::Instance()->UpdateData();
  starting.stop();
  starting = start(playTutorialDelay(step));
  if (id == int(SORT::FIRST_LOGIN)) FirebaseManager::Instance()->Analytics->SendTutorial(false);
}

Sequence TutorialManager::playTutorialDelay(TableRow<TutorialScript> step) {
  if (step->IsAlhaPanel())
    tutorialCanvas->clearFocusUI();
  else
    tutorialCanvas->clearUI();
  if (step->screen_before_time > shortestDelay) co_await seconds(step->screen_before_time);
  co_await until(isLobbyAtRest);  // the lobby ignores requests while its views change
  guarded("a tutorial's background", [&] { goBackground(step->background_Number); });
  if (step->screen_after_time > shortestDelay) co_await seconds(step->screen_after_time);

  if (step->tutorial_Id == TutorialScript::LAST_TUTORIAL_ID() && step->description == "0")
    co_return endUnseenLastStep();
  if (endsByItself(*step)) {
    co_await until(isLobbyAtRest);
    isPlay = false;
    co_return goNext();
  }
  if (step->IsAlhaPanel()) {  // dark at once, but without a light that would fall on the view that closes
    co_await until([] { return !IgnoreClicks::isDark(); });  // the darkness of an upgrade lasts until its view closes
    tutorialCanvas->darken();
    co_await until(isLobbyAtRest);
  }
  tutorialCanvas->setTutorial(*step, paramList);
  if (step->left_hero != 0) goNext();  // the hero is chosen in a view of its own
}

// Completes the last step without showing it. It is still pending if the game was closed between the last two reports,
// and would block all other tutorials.
void TutorialManager::endUnseenLastStep() {
  close(false);
  if (IsFirstLoginTutorialEnd()) return;
  EndTutorialLogin();
  TutorialPlay::Request(TutorialScript::LAST_TUTORIAL_ID());
}

void TutorialManager::goNext() {
  const TableRow<TutorialScript> step = tutorialScript;
  if (!step || HttpAgent::awaited<TutorialSkip>()) return;
  if (sendTutorialPacketNumber == step->tutorial_Id) {
    if (isPause && isBattleStillToStart(*step)) act(*step);
    return;
  }
  act(*step);
  if (tutorialCanvas && hasShowBefore(step->next_Id)) tutorialCanvas->stepAside();
  SetActiveTutorialID(step->tutorial_Id, step->next_Id);

  if (!isGuide(*step)) {
    sendTutorialPacketNumber = step->tutorial_Id;
    TutorialPlay::Request(step->tutorial_Id);
  }
  if (step->next_Id == 0 && step->left_hero == 0) {
    // At once: the reply may come after the next visit to the feature, or in another scene.
    if (!isGuide(*step)) complete(step->sort);
    close(false);
  } else if (isGuide(*step)) {
    goTutorialIndex(step->next_Id);
  }
}

void TutorialManager::playerDid(TutorialScript::SELECT action) {
  if (tutorialCanvas && tutorialScript && tutorialScript->select == action) tutorialCanvas->complete();
}

void TutorialManager::act(const TutorialScript& step) {
  isActing = true;
  guarded("a tutorial's action", [&] { doSelect(step); });
  isActing = false;
}

void TutorialManager::goSkip() {
  if (!tutorialScript) return;
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUILoopSoundStop();
  if (!isGuide(*tutorialScript)) return TutorialSkip::Request(tutorialScript->tutorial_Id);
  SetActiveTutorialID(tutorialScript->tutorial_Id, 0);
  close(false);
}

void TutorialManager::goTutorialNext() {
  isPause = false;
  reload();
  if (tutorialScript) goTutorialIndex(tutorialScript->next_Id);
}

void TutorialManager::close(bool immediately) {
  starting.stop();
  isPlay = false;
  old_background = TutorialScript::BACKGROUND::NOW;  // the player can open other views now
  uncoverLobby();
  if (tutorialCanvas) tutorialCanvas->close(immediately);
}

// Removes the overlay after a change of scene, because its pictures belong to the old scene. The next step creates it
// again. The background resets as well.
void TutorialManager::reload() {
  if (!std::exchange(IsReloadNeed, true)) {
    // The overlay persists, but its line and its timers ended when the object was disabled.
    if (!tutorialCanvas || !tutorialCanvas->isOpen()) return close(true);
    if (sendTutorialPacketNumber == 0) after(0, &TutorialManager::repeatStep);
    return;
  }
  if (tutorialCanvas) destroy(tutorialCanvas->object());
  close(true);
}

void TutorialManager::repeatStep() { goTutorialIndex(getTutorialID()); }

// The sequences that would have reset isPlay end here.
void TutorialManager::onDisabled() { isPlay = false; }
