// The backgrounds of a tutorial's steps: a view of the lobby, or the empty page on which a new player begins.
#include <map>

#include "core/sound/sound_manager.h"
#include "core/ui/fade.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "lobby/main_views.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "tutorial/talk_event.h"
#include "tutorial/tutorial_canvas.h"
#include "tutorial/tutorial_hero_select_view.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using BACKGROUND = TutorialScript::BACKGROUND;

namespace {

constexpr float glassesFadeTime = 0.5f, showTime = 1.5f;  // seconds

struct Backdrop {
  View view;
  const char* data = "";
};

const std::map<BACKGROUND, Backdrop> backdrops{
    {BACKGROUND::MISSION, {View::mission}},
    {BACKGROUND::RELAY_STATION, {View::relayStation}},
    {BACKGROUND::HERO, {View::hero}},
    {BACKGROUND::BOOK, {View::book}},
    {BACKGROUND::WORLD, {View::world}},
    {BACKGROUND::LEAGUE, {View::league}},
    {BACKGROUND::WAR_ISLAND, {View::WarIsland}},
    {BACKGROUND::DEFENCE_VIEW, {View::WarIsland, "defence"}},
    {BACKGROUND::SUMMON_VIEW, {View::WarIsland, "summon"}},
    {BACKGROUND::CLAN_GUEST_VIEW, {View::clan_guest}},
    {BACKGROUND::RESEARCH_VIEW, {View::research}},
    {BACKGROUND::ITEM, {View::item}},
    {BACKGROUND::CONQUEST, {View::WarIsland, "conquest"}},
};

GameObject glassesButton() { return findPath("/UI/UIManager/SubViews/vr_button"); }
GameObject heroImage() { return findPath("/UI/PopCanvas/TutorialHeroImage"); }

void show(const GameObject& object, bool shown) {
  if (object) object->setActive(shown);
}

void showTopBar(bool shown) {
  if (TopPanel::Instance) TopPanel::Instance->object().setActive(shown);
}

Sequence fade(GameObject object, bool in) {
  const Ref<CanvasGroup> group = object->get<CanvasGroup>();
  object->setActive(true);
  group->alpha = !in;
  co_await fadeTo(group, in, glassesFadeTime);
  group->alpha = 1;
  show(object, in);
}

}  // namespace

// Does nothing outside the lobby, e.g. on the result screen.
void TutorialManager::goBackground(BACKGROUND background) {
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (!views) return;
  if (std::exchange(old_background, background) == background) {
    if (background == BACKGROUND::HERO_SELECT) findFirst<TutorialHeroSelectView>()->initHero(*tutorialScript);
    return;
  }
  TopPanel::SetEnable(true);
  if (!views->IsMain() && TopPanel::Instance) TopPanel::Instance->BackButton->setActive(true);

  if (background == BACKGROUND::MAIN) {
    uncoverLobby();
    views->GoMain();
  } else if (background == BACKGROUND::BLACK || background == BACKGROUND::BLACK_VR) {
    isLobbyCovered = true;
    show(GetMainViews(), false);
    showTopBar(false);
    if (background == BACKGROUND::BLACK_VR) showTutorialVRGlasses();
  } else if (background == BACKGROUND::HERO_SELECT) {
    uncoverLobby();  // the picture of the heroes stays until here
    views->GoView(View::tutorialHeroSelect, TutorialHeroSelectView::BuildInitData(*tutorialScript));
    // Shown at once: otherwise the lobby would be visible for a moment while the dark page fades out.
    views->SubBackgroundView->Show();
    TopPanel::SetEnable(false);
  } else if (backdrops.contains(background) && views->NowView() != backdrops.at(background).view) {
    views->GoView(backdrops.at(background).view, backdrops.at(background).data);
  }
}

// Shows what the steps have hidden, however the tutorial ends.
void TutorialManager::uncoverLobby() {
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (!std::exchange(isLobbyCovered, false) || !views) return;
  hideTutorialVRGlasses();
  show(heroImage(), false);
  if (views->IsMain()) show(GetMainViews(), true);
  showTopBar(true);
}

GameObject TutorialManager::GetMainViews() {
  if (mainviews) return mainviews;
  if (const Ref<MainViews> found = findFirst<MainViews>(SceneObject::Search::All)) mainviews = found->object();
  return mainviews;
}

void TutorialManager::showTutorialVRGlasses() {
  glassesFading.stop();
  if (const GameObject button = glassesButton()) glassesFading = start(fade(button, true));
}

void TutorialManager::hideTutorialVRGlasses() {
  glassesFading.stop();
  if (const GameObject button = glassesButton(); button && button->active()) glassesFading = start(fade(button, false));
}

void TutorialManager::showTutorialVR() {
  start(playShowTutorialVR());
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUISound(SoundManager::goggle_click);
}

Sequence TutorialManager::playShowTutorialVR() {
  const GameObject effect = findPath("/UI/UIManager/MainViewRoot/glasses_ef00");
  if (effect) effect->setParent(findPath("/UI/PopCanvas"));  // to cover the main view and the top bar
  show(effect, true);
  uncoverLobby();
  TopPanel::SetEtcAndBackButtonHide();
  co_await seconds(showTime);
  TopPanel::SetBackButtonHideVR();
  show(effect, false);
}

void TutorialManager::showHeroImage(int stepWithItsLine) {
  const TableRow<TutorialScript> step = TutorialScript::GET(stepWithItsLine);
  const GameObject picture = heroImage();
  if (!step || !picture) return;
  isLobbyCovered = true;
  if (tutorialCanvas) tutorialCanvas->talkevent->hide();  // its empty page would fade out over the picture's text
  picture->setActive(true);
  picture->findByName("Text")->get<Text>()->setText(step->description);
  showTopBar(false);
}
