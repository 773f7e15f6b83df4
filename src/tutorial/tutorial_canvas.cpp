#include "tutorial/tutorial_canvas.h"

#include "battle/setup/story/event_scene_handler.h"
#include "core/ui/ui_view_manager.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "tutorial/talk_event.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(TutorialCanvas)

namespace {

// Seconds.
constexpr float hideTime = 0.5f;
constexpr float skipDelay = 0.6f;

// One that asks for more than it is given stands as it was written.
std::string filled(const std::string& line, const std::vector<std::string>& texts) {
  try {
    return formatAll(line, std::vector<FormatArgument>(texts.begin(), texts.end()));
  } catch (const FormatError&) {
    return line;
  }
}

std::string getName(const std::string& character, const std::string& name) {
  return EventSceneHandler::GetCharacterName(character == "1", name);
}

}  // namespace

void TutorialCanvas::onCreated() { talkevent->SetKind(TalkEvent::TUTORIAL); }

void TutorialCanvas::open() {
  takeNoMoreTouches();
  object().setActive(true);
}

void TutorialCanvas::setTutorial(const TutorialScript& step, const std::vector<std::string>& paramList) {
  if (step.position == TutorialScript::POSITION::NONE) {
    talkevent->Deactive();
    after(hideTime, &TutorialCanvas::passSilentStep);
    return;
  }
  isComplete = false;
  if (step.skip == TutorialScript::SKIP::PASS) after(skipDelay, &TutorialCanvas::ShowSkipButton);
  StartTalkEvent(step, paramList);
}

void TutorialCanvas::StartTalkEvent(const TutorialScript& step, const std::vector<std::string>& paramList) {
  talkevent->playBack = !talkevent->object().active();
  talkevent->StartTalk(step.character_left, step.character_right, int(step.character_left_alpha),
                       int(step.character_right_alpha), getName(step.character_left, step.character_left_name),
                       getName(step.character_right, step.character_right_name), step.description_type,
                       filled(step.description, paramList));
}

void TutorialCanvas::ShowSkipButton() { SkipButtion->setActive(true); }

void TutorialCanvas::passSilentStep() {
  TutorialManager::Instance()->isPlay = false;
  TutorialManager::Instance()->goNext();
}

// The first touch completes the line, the second the step.
void TutorialCanvas::clickCanvas() {
  TutorialManager& tutorial = *TutorialManager::Instance();
  if (isComplete || std::exchange(tutorial.isTextTyping, false) || tutorial.isPlay) return;
  if (const Ref<UIViewManager> views = UIViewManager::Instance(); views && views->IsChangingView()) return;
  takeNoMoreTouches();
  tutorial.goNext();
}

void TutorialCanvas::OnClickSkipButton() {
  takeNoMoreTouches();
  TutorialManager::Instance()->goSkip();
}

void TutorialCanvas::takeNoMoreTouches() {
  cancelAll();
  isComplete = true;
  SkipButtion->setActive(false);
  talkevent->ArrowDeactive();
}

void TutorialCanvas::close(bool immediately) {
  if (!object().active()) return;
  takeNoMoreTouches();
  talkevent->Deactive();
  if (immediately) return hide();
  after(hideTime, &TutorialCanvas::hide);
}

void TutorialCanvas::hide() {
  talkevent->hide();
  object().setActive(false);
  UserData::Instance()->UpdateData();  // a step may have told another sync than the player's
  TutorialManager::Instance()->goEventTutorial();
}
