#include "tutorial/tutorial_hero_select_view.h"

#include <algorithm>
#include <map>

#include "core/assets/resources.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/fade.h"
#include "core/ui/ui_view.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/player/user_record.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_face.h"
#include "research/research_script.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_requests.h"

using namespace engine;

REGISTER(TutorialHeroSelectView)

namespace {

constexpr Color RACE_COLOR_HISTORY{1, 0.57f, 0.57f, 1}, OUTLINE_COLOR_HISTORY{1, 0, 0, 0.5f};
constexpr Color RACE_COLOR_MYTHOLOGY{0.58f, 0.91f, 1, 1}, OUTLINE_COLOR_MYTHOLOGY{0, 0.33f, 1, 0.5f};
constexpr Color RACE_COLOR_LITERATURE{0.78f, 1, 0.57f, 1}, OUTLINE_COLOR_LITERATURE{0.4f, 1, 0, 0.5f};
constexpr Color notChosen{0.5f, 0.5f, 0.5f, 1};
constexpr float faceFadeTime = 0.25f;  // seconds

struct RaceLabel {
  const char* key;
  Color color, outline;
};
const std::map<Unit::RACE, RaceLabel> raceLabels{
    {Unit::RACE(1), {"HISTORY", RACE_COLOR_HISTORY, OUTLINE_COLOR_HISTORY}},
    {Unit::RACE(2), {"MYTHOLOGY", RACE_COLOR_MYTHOLOGY, OUTLINE_COLOR_MYTHOLOGY}},
    {Unit::RACE(3), {"LITERATURE", RACE_COLOR_LITERATURE, OUTLINE_COLOR_LITERATURE}},
};

void play(auto sound) {
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUISound(sound);
}

std::string withLineFeeds(std::string pitch) {
  constexpr std::string_view mark = "</br>";
  for (std::size_t at; (at = pitch.find(mark)) != pitch.npos;) pitch.replace(at, mark.size(), "\n");
  return pitch;
}

std::vector<int> ownedHeroes() {
  std::vector<int> ids;
  for (const auto& hero : HeroData::GET_HERO_DATAS())
    if (hero->IsOwn) ids.push_back(hero->ID());
  return ids;
}

void setHeroRaceKeyWord(const StageUnitScript& unit, Text& label) {
  const auto found = raceLabels.find(unit.race);
  if (found == raceLabels.end()) return;
  label.setText(Lang::MSG(found->second.key));
  label.setColor(found->second.color);
  label.setOutline(found->second.outline);
}

void setKeywords(const std::vector<std::string>& words, const std::vector<Ref<Text>>& labels) {
  for (std::size_t i = 0; i < std::min(words.size(), labels.size()); ++i) {
    labels[i]->setText(words[i]);
    labels[i]->object().setActive(true);
  }
}

// Shows a hero on one side, and returns its picture.
Ref<Image> present(const SceneObject& group, const std::string& side, int hero, const std::string& pitch) {
  const TableRow<StageUnitScript> unit = StageUnitScript::GET(hero);
  group.find(side + "/HeroName")->get<Text>()->setText(unit->name);
  group.find(side + "/SelectDesc")->get<Text>()->setText(pitch);
  const Ref<Image> picture = group.find(side + "/" + side + "Image")->get<Image>();
  picture->setSprite(Resources::Load<Sprite>("hero/" + unit->prefab));
  picture->setColor(notChosen);
  return picture;
}

Sequence fadeInCharacter(Ref<Image> picture) {
  constexpr Color dim{0.7f, 0.7f, 0.7f}, bright{1, 1, 1};
  return over(0.3f, [=](float share) { picture->setColor(lerp(dim, bright, share)); });
}

void welcome(int hero) {
  LineupManager::Instance()->SetLineupForTutorial(hero);
  const auto goals = ResearchScript::GET_LIST(ResearchScript::HERO);
  const auto goal = std::ranges::find_if(goals, [hero](const auto& each) { return each->Reward == hero; });
  if (goal != goals.end()) UserRecord::Instance()->AddResearch((*goal)->ID);
  TutorialManager::Instance()->isPause = false;
}

}  // namespace

std::string TutorialHeroSelectView::BuildInitData(const TutorialScript& step) {
  return toJson(InitData{step.tutorial_Id, step.left_hero, step.right_hero, withLineFeeds(step.left_hero_desc),
                         withLineFeeds(step.right_hero_desc)});
}

void TutorialHeroSelectView::onCreated() {
  object().get<UIView>()->InitAction = [this](const std::string& data) { InitAction(data); };
}

void TutorialHeroSelectView::initHero(const TutorialScript& step) { InitAction(BuildInitData(step)); }

void TutorialHeroSelectView::InitAction(const std::string& data) {
  if (data.empty() || fromJson(data, initData)) return;
  TutorialManager::Instance()->isPause = true;
  setHero();
}

void TutorialHeroSelectView::setHero() {
  IsSendLock = false;
  setHeroData();
  showTeam();
  play(SoundManager::tutorial_hero_come);
  showChoice(0);
  setHeroRaceKeyWord(*StageUnitScript::GET(left.id), *leftHeroRace);
  setHeroRaceKeyWord(*StageUnitScript::GET(right.id), *rightHeroRace);
  const TableRow<TutorialScript> step = TutorialScript::GET(initData.tutorialId);
  setKeywords(step->left_hero_keyword, leftHeroKeyWord);
  setKeywords(step->right_hero_keyword, rightHeroKeyWord);
}

void TutorialHeroSelectView::setHeroData() {
  left.brightening.stop();
  right.brightening.stop();
  if (heroImageObject) heroImageObject->setActive(false);
  destroy(heroImageObject);
  const int number = std::min(int(ownedHeroes().size()) + 1, int(LineupManager::MEMBEM_MAX));
  heroImageObject =
      copy(Resources::Load<SceneObject>(format("TutorialSelectHerotImage{0}", number)), HeroSelectBackGroup);
  heroImageObject->toFirstSibling();

  left = {initData.leftHeroId, present(*heroImageObject, "LeftHero", initData.leftHeroId, initData.leftHeroDesc), {}};
  right = {
      initData.rightHeroId, present(*heroImageObject, "RightHero", initData.rightHeroId, initData.rightHeroDesc), {}};
  // The whole card is the button.
  left.picture->object().getInParents<Button>()->clicked.add([this] { clickLeftHero(); });
  right.picture->object().getInParents<Button>()->clicked.add([this] { clickrightHero(); });
}

void TutorialHeroSelectView::showTeam() {
  for (std::size_t i = 0; i < teamFaces.size(); ++i) {
    const SharedRef<HeroData> hero = LineupManager::Instance()->GetLineup(LineupManager::WORLD, int(i));
    teamFaces[i]->object().parent()->setActive(bool(hero));
    if (hero) teamFaces[i]->setSprite(HeroFace::GET_FACE_SPRITE(HeroFace::keyOf(hero->ID())));
  }
}

void TutorialHeroSelectView::choose(Candidate& chosen, Candidate& other) {
  if (selectHeroId == chosen.id || other.brightening.running() || IsSendLock) return;
  other.picture->setColor(notChosen);
  chosen.brightening = start(fadeInCharacter(chosen.picture));
  showChoice(chosen.id);
  selectHeroFace->fade(0, 0);
  selectHeroFace->fade(1, faceFadeTime);
  play(SoundManager::tutorial_hero_select);
}

void TutorialHeroSelectView::showChoice(int hero) {
  selectHeroId = hero;
  selectHeroFace->setSprite(HeroFace::GET_FACE_SPRITE(HeroFace::keyOf(hero)));
  heroFaceEffect->setActive(hero != 0);
  leftHeroSelectEffect->setActive(hero == left.id);
  rightHeroSelectEffect->setActive(hero == right.id);
  OkButton->setInteractable(hero != 0);
}

void TutorialHeroSelectView::clickOk() {
  if (selectHeroId == 0 || IsSendLock) return;
  IsSendLock = true;
  OkButton->setInteractable(false);
  play(SoundManager::tutorial_keyboard);
  start(send());
}

// Sends the choice once the previous TutorialPlay request is answered, which reported that the view is shown. If that
// reply came last, it would open the view again.
Sequence TutorialHeroSelectView::send() {
  co_await until([] { return !HttpAgent::awaited<TutorialPlay>(); });
  TutorialPlay::Request(initData.tutorialId, selectHeroId, whileAlive([hero = selectHeroId](const TutorialPlay& reply) {
                          if (reply.IsSucceed()) welcome(hero);
                        }));
}
