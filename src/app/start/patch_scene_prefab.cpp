#include "app/start/patch_scene_prefab.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "core/base/mathfx.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "engine/base/date.h"
#include "engine/data/pictures.h"
#include "engine/scene/clock.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(PatchScenePrefab)

namespace {

constexpr TimeSpan newcomerTime = std::chrono::days(3);
constexpr float MAX_CLICK_TIME = 0.5f;  // seconds during which a second click is ignored
constexpr float pressTime = 0.49f;  // seconds; delays a new page, so that the button's sound and animation are noticed
constexpr float tipTime = 5;
constexpr int mostQuestions = 11;  // after that many, one of two heroes has enough votes
constexpr int votesToWin = 6;
constexpr int pictureSize = 256;  // width of a sharp picture, in pixels

}  // namespace

void PatchScenePrefab::Open() {
  object().setActive(true);
  PatchHeroQAScript::INIT();
  PatchHeroTitleScript::INIT();
  TooltipScript::INIT();
  std::ranges::copy_if(TooltipScript::GET_LIST(), std::back_inserter(tips),
                       [](const auto& row) { return row->sort == TooltipScript::PATCH2UIFLOW; });
  leftBlocks = makeSprite("leftBlocks", {});
  rightBlocks = makeSprite("rightBlocks", {});

  const std::optional<Date> installed = parseDate(SettingManager::Instance()->settingData.InstallTime);
  show(installed && Date::utcNow() - *installed > newcomerTime ? TOOLTIP : QASTART);
  showTip(0);
}

void PatchScenePrefab::onDestroyed() {
  destroy(leftBlocks);
  destroy(rightBlocks);
}

bool PatchScenePrefab::isClickAble() {
  if (gameClock().realTime < lastClickTime + MAX_CLICK_TIME) return false;
  lastClickTime = gameClock().realTime;
  return true;
}

void PatchScenePrefab::PlayMode(int mode) {
  if (!isClickAble()) return;
  if (mode == QASTART || mode == QAINIT) return show(MODE(mode));
  SoundManager::instance()->PlayUISound(mode == QA ? SoundManager::button_normal : SoundManager::button_touch);
  after(pressTime, [this, mode] { show(MODE(mode)); });
}

void PatchScenePrefab::show(MODE mode) {
  if (mode == HOME && quiz == 0) mode = QAINIT;  // there is no result yet
  startView->setActive(mode == QASTART || mode == QAINIT);
  quizView->setActive(mode == QA);
  homeView->setActive(mode == HOME);
  tipView->setActive(mode == TOOLTIP);
  homeButton->setActive(mode == QA || mode == TOOLTIP);
  if (mode == QASTART) greeting->setText(Lang::MSG("patch_lulu_question_1"));
  if (mode == QA) startQuiz();
  if (mode == HOME) showResult();
}

// Starts a random quiz. Each is used once before any is repeated, and none twice in a row. Quiz n finds out which of
// the heroes 2n - 1 and 2n fits the player.
void PatchScenePrefab::startQuiz() {
  if (QATypeList.empty()) {
    QATypeList = PatchHeroQAScript::GetQuestionTypeList();
    if (QATypeList.size() > 1) std::erase(QATypeList, quiz);
    Mathfx::Shuffle(QATypeList);
  }
  quiz = QATypeList.at(0);
  QATypeList.erase(QATypeList.begin());
  PatchHeroQAScriptList = PatchHeroQAScript::Get(quiz);
  Mathfx::Shuffle(PatchHeroQAScriptList);
  PatchHeroQAScriptListIndex = -1;
  HeroCount.clear();
  showVotes(2 * quiz - 1);
  showVotes(2 * quiz);
  nextQuestion();
}

void PatchScenePrefab::nextQuestion() {
  ++PatchHeroQAScriptListIndex;
  if (PatchHeroQAScriptListIndex >= std::min(mostQuestions, int(PatchHeroQAScriptList.size()))) return show(HOME);
  const PatchHeroQAScript& row = *PatchHeroQAScriptList[std::size_t(PatchHeroQAScriptListIndex)];
  const bool isLast = PatchHeroQAScriptListIndex == mostQuestions - 1;
  question->setText(Lang::MSG(isLast ? "PATCH_LAST_QUESTION" : "PATCH_QUESTION") + " " + row.question());
  leftAnswer->setText(row.answer1());
  rightAnswer->setText(row.answer2());
}

void PatchScenePrefab::ClickLeftAnswerButton() { answer(&PatchHeroQAScript::answer1_hero); }
void PatchScenePrefab::ClickRightAnswerButton() { answer(&PatchHeroQAScript::answer2_hero); }

void PatchScenePrefab::answer(int PatchHeroQAScript::* hero) {
  if (!isClickAble()) return;
  SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  // The next answer may already be clicked when this one counts, so it keeps the question that the player saw.
  const TableRow<PatchHeroQAScript> row = PatchHeroQAScriptList[std::size_t(PatchHeroQAScriptListIndex)];
  after(pressTime, [this, row, hero] { vote((*row).*hero); });
}

void PatchScenePrefab::vote(int hero) {
  ++HeroCount[hero];
  showVotes(hero);
  if (HeroCount[hero] >= votesToWin)
    show(HOME);
  else
    nextQuestion();
}

// Shows a hero's picture and bar. Without votes the picture consists of large blocks.
void PatchScenePrefab::showVotes(int hero) {
  const bool left = hero % 2 == 1;
  const int votes = HeroCount[hero];
  (left ? leftVotes : rightVotes)->setLocalScale({1, float(votes) / votesToWin, 1});

  const Ref<Sprite>& clear = HeroList.at(std::size_t(hero) - 1);
  const Ref<Sprite>& blocks = left ? leftBlocks : rightBlocks;
  const int size = pictureSize / std::clamp(13 - 2 * votes, 1, 13);
  if (size < pictureSize) {
    const Bitmap picture = clear->bitmap().unpacked();
    blocks->setBitmap(picture.scaled(size, size).scaledInBlocks(picture.width(), picture.height()));
  }
  (left ? leftHero : rightHero)->setSprite(size < pictureSize ? blocks : clear);
}

void PatchScenePrefab::showResult() {
  const int first = 2 * quiz - 1, second = 2 * quiz;
  const int hero = HeroCount[first] > HeroCount[second] ? first : second;
  resultHero->setSprite(HeroList.at(std::size_t(hero) - 1));
  const TableRow<PatchHeroTitleScript> title = PatchHeroTitleScript::GET(hero);
  const std::vector<std::string> words = title->desc();
  for (std::size_t i = 0; i < keywords.size(); ++i) keywords[i]->setText(i < words.size() ? words[i] : "");
  result->setText(title->result());
  showTip(0);
}

void PatchScenePrefab::prev() { turnTip(-1); }
void PatchScenePrefab::next() { turnTip(1); }

void PatchScenePrefab::turnTip(int by) {
  if (!isClickAble()) return;
  NextTime = 0;
  SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  after(pressTime, [this, by] { showTip(imageIndex + by); });
}

// The index wraps around at both ends.
void PatchScenePrefab::showTip(int index) {
  if (tips.empty()) return;
  const int count = int(tips.size());
  imageIndex = (index + count) % count;
  const TooltipScript& row = *tips[std::size_t(imageIndex)];
  tipImage->setSprite(Resources::Load<Sprite>("patch_" + std::to_string(row.image)));
  tip->setText(row.text());
}

void PatchScenePrefab::onFrame() {
  NextTime = IsStart && tipView->active() ? NextTime + gameClock().frameTime : 0;
  if (NextTime <= tipTime) return;
  NextTime = 0;
  showTip(imageIndex + 1);
}
