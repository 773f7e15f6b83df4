#include "tutorial/lessons/click_school_popup_manager.h"

#include <algorithm>

#include "core/base/file_in_output.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "core/ui/fade.h"
#include "core/ui/variable_screen.h"
#include "data/player/user_record.h"
#include "data/records/record_data.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/theme.h"
#include "tutorial/guides.h"
#include "tutorial/lessons/click_school_board.h"
#include "tutorial/lessons/lesson_progress.h"
#include "tutorial/talk_event.h"
#include "tutorial/text_typer.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_requests.h"

using namespace engine;

REGISTER(ClickSchoolPopupManager)

namespace {

// Durations in seconds.
constexpr float fadeTime = 0.5f;
constexpr float effectTime = 0.8f;
constexpr float shortestRemark = 1;

bool isScreenFree() { return !TutorialManager::Instance()->isPlayTutorial(); }

void showAll(const std::vector<GameObject>& objects, bool shown) {
  for (const GameObject& each : objects) each->setActive(shown);
}

void refreshBoard() {
  if (const Ref<ClickSchoolBoard> board = findFirst<ClickSchoolBoard>()) board->RefreshSubMenu();
}

Sequence queueAllClear() {
  co_await until(isScreenFree);
  TutorialManager::Instance()->CheckEventTutorial(Tutorial::CLICK_SCHOOL_LEARNING_CLEAR);
}

}  // namespace

void ClickSchoolPopupManager::onCreated() {
  talkEvent->SetKind(TalkEvent::UI_MSG);
  fileName = format("ClickSchool{0}.json", RecordData::getUserCode());
  FileInOutput::readRecord(fileName, luluSpeechData);
}

void ClickSchoolPopupManager::SaveSpeechFile() const {
  guarded("saving " + fileName, [this] { FileInOutput::writeStringToFile(toJson(luluSpeechData), fileName); });
}

void ClickSchoolPopupManager::SetData(const TableRow<ClickSchoolScript>& lesson, bool afterGuide) {
  for (SequenceHandle* running : {&coFadeOutTalkEvent, &coSetStudyEnd, &coDelayLuluSpeech}) running->stop();
  isLock = false;
  clickSchoolScript = lesson;
  isGuideEnd = afterGuide;
  isAlreadyReward = UserRecord::Instance()->IsAlreadyRewardSchool(lesson->id);
  object().get<VariableScreen>()->Show();
  talkEvent->hide();
  showLesson();
  showRewards();
  SetStudyButton();
  if (!isGuideEnd) coDelayLuluSpeech = start(speak(Remark::Opening));
}

void ClickSchoolPopupManager::showLesson() {
  mainTitle->setText(Lang::MSG(format("CLICK_SCHOOL_SORT_{0}", int(clickSchoolScript->sort))));
  studyTitle->setText(clickSchoolScript->name);
  const std::string progress = progressText(*clickSchoolScript);
  studyDesc->setText(clickSchoolScript->desc + (progress.empty() ? "" : "\n" + progress));
  for (const Ref<CanvasGroup>& group : {clickSchoolPopup, clickSchoolPopupBack}) group->alpha = 1;
  clickSchoolPopup->object().setActive(true);
}

void ClickSchoolPopupManager::showRewards() {
  const ClickSchoolScript& lesson = *clickSchoolScript;
  const std::pair<int, Ref<Sprite>> rewards[] = {{lesson.rewardGold, gold},
                                                 {lesson.rewardChip, chip},
                                                 {lesson.rewardBall, ball},
                                                 {lesson.rewardBallSuper, ballSuper}};
  for (const Ref<Image>& image : rewardImages) image->object().parent()->setActive(false);
  for (std::size_t slot = 0; const auto& [amount, sprite] : rewards)
    if (amount > 0) SetReward(slot++, amount, sprite);
  showAll(rewardAlreadyReceive, isAlreadyReward);
  showAll(rewardEffects, false);
}

void ClickSchoolPopupManager::SetReward(std::size_t slot, int amount, const Ref<Sprite>& sprite) {
  rewardImages.at(slot)->setSprite(sprite);
  rewardCounts.at(slot)->setText(written(amount));
  rewardImages[slot]->object().parent()->setActive(true);
}

void ClickSchoolPopupManager::SetStudyButton() {
  const bool isLearning = clickSchoolScript->IsGuideTutorialType(), isComplete = clickSchoolScript->IsComplete();
  studyButton->setInteractable(isLearning || isComplete);
  if (isLearning)
    studyText->setText(Lang::MSG(isGuideEnd ? "CLICK_SCHOOL_LEARNING_END" : "CLICK_SCHOOL_LEARNING_START"));
  else
    studyText->setText(Lang::MSG(isComplete ? "CLICK_SCHOOL_STUDY_END" : "CLICK_SCHOOL_STUDY_START"));
}

// Shows the librarian's remark unless it was shown before: the opening one below the lesson, the closing one on a page
// of its own.
Sequence ClickSchoolPopupManager::speak(Remark remark) {
  const bool isClosing = remark == Remark::Closing;
  std::vector<int>& spoken = isClosing ? luluSpeechData.endList : luluSpeechData.startList;
  isLock = std::ranges::count(spoken, clickSchoolScript->id) == 0;
  if (!isLock) co_return;
  spoken.push_back(clickSchoolScript->id);
  SaveSpeechFile();
  co_await until(isScreenFree);

  talkEvent->object().get<CanvasGroup>()->alpha = 1;
  talkEvent->BottomBackground_buttonImage->object().setActive(isClosing);
  talkEvent->BottomBackground_buttonImage->alpha = isClosing ? 1 : 0;
  talkEvent->ChatTxt->setColor(themeColor(isClosing ? "ink" : "text"));
  talkEvent->StartTalk("lulu_02", "0", 0, 0, Lang::MSG("LULU_NAME"), "0", TalkEvent::GENERAL,
                       isClosing ? clickSchoolScript->endDesc : clickSchoolScript->startDesc);
  co_await seconds(shortestRemark);
  isLock = false;
}

void ClickSchoolPopupManager::ClickStudyButton() {
  talkEvent->textTyper->SetFullText();
  if (clickSchoolScript->IsGuideTutorialType() && !isGuideEnd) {
    studyButton->setInteractable(false);
    start(startGuide());
  } else if (isAlreadyReward) {
    endStudy(0);
  } else {
    ClickSchoolReward::Request(clickSchoolScript->id,
                               whileAlive([this](const ClickSchoolReward& reply) { rewarded(reply); }));
  }
}

Sequence ClickSchoolPopupManager::startGuide() {
  co_await until(isScreenFree);
  talkEvent->hide();  // the end of its line would also end the typing of the guide's
  guide(clickSchoolScript->tutorialSort);
  CloseImmediatly();
}

void ClickSchoolPopupManager::rewarded(const ClickSchoolReward& reply) {
  if (!reply.IsSucceed()) return;
  if (ClickSchoolScript::GET(reply.click_school_id)->IsGuideTutorialType() &&
      UserRecord::Instance()->IsAllClickSchoolSortClear(LessonGroup::LEARNING)) {
    isAllClearTutorial = true;
    TutorialManager::Instance()->start(queueAllClear());
  }
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUISound(SoundManager::notice);
  showAll(rewardEffects, true);
  endStudy(effectTime);
}

void ClickSchoolPopupManager::endStudy(float delay) {
  studyButton->setInteractable(false);
  refreshBoard();
  coDelayLuluSpeech.stop();
  SetFullText();
  coSetStudyEnd = start(putLessonAway(delay));
}

Sequence ClickSchoolPopupManager::putLessonAway(float delay) {
  if (delay > 0) co_await seconds(delay);
  showAll(rewardEffects, false);
  coFadeOutTalkEvent.stop();
  coDelayLuluSpeech = start(speak(Remark::Closing));
  start(fadeTo(clickSchoolPopupBack, 0, fadeTime));
  co_await fadeTo(clickSchoolPopup, 0, fadeTime);
  clickSchoolPopup->object().setActive(false);
  closeWhenEmpty();
}

// Hides the popup at once if it has neither a lesson nor a remark, because nothing is left that could fade out.
void ClickSchoolPopupManager::closeWhenEmpty() {
  if (clickSchoolPopup->object().active() || talkEvent->object().active() || coDelayLuluSpeech.running()) return;
  leave();
  object().get<VariableScreen>()->SetOff();
}

void ClickSchoolPopupManager::SetFullText() {
  talkEvent->textTyper->SetFullText();
  isLock = false;
}

void ClickSchoolPopupManager::Close() {
  if (!talkEvent->object().active()) {
    leave();
  } else if (talkEvent->isTyping()) {
    SetFullText();
  } else if (!isLock && !coFadeOutTalkEvent.running()) {
    coFadeOutTalkEvent = start(fadeOutRemark());
  }
}

Sequence ClickSchoolPopupManager::fadeOutRemark() {
  co_await fadeTo(talkEvent->object().get<CanvasGroup>(), 0, fadeTime);
  talkEvent->hide();
  closeWhenEmpty();
}

void ClickSchoolPopupManager::leave() {
  if (std::exchange(isAllClearTutorial, false)) {
    TutorialManager::Instance()->CheckEventTutorial(Tutorial::CLICK_SCHOOL_LEARNING_CLEAR);
    TutorialManager::Instance()->goEventTutorial();
  }
  CloseImmediatly();
}

void ClickSchoolPopupManager::CloseImmediatly() { object().get<VariableScreen>()->Done(); }
