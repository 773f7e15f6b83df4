#include "tutorial/talk_event.h"

#include <algorithm>

#include "battle/hud/bubble_talk_handler.h"
#include "battle/story/event_scene_handler.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "tutorial/text_typer.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(TalkEvent)

namespace {

// Durations in seconds.
constexpr float openingTime = 0.6f;
constexpr float changeTime = 0.5f;  // for all other fades
constexpr float readingTime = 2;

constexpr float bubbleHeight = 1.6f;  // metres above the speaker's feet

constexpr float gray = 0.25f;  // brightness of a listener
constexpr Anchor upperLeft{{0, 1}, {0, 1}}, upperCenter{{0.5f, 1}, {0.5f, 1}};

std::string framed(const std::string& line, TalkEvent::DESCRIPTION_TYPE type) {
  switch (type) {
    case TalkEvent::GENERAL: return '"' + line + '"';
    case TalkEvent::USER: return '(' + line + ')';
    case TalkEvent::SYSTEM: return '[' + line + ']';
    default: return line;
  }
}

bool isNameOnly(const std::string& character) { return character == "1" || character == "2"; }
bool hasPortrait(const std::string& character) { return character != "0" && !isNameOnly(character); }

float towards(float value, float goal, float perSecond) {
  const float step = perSecond * gameClock().frameTime;
  return std::clamp(goal, value - step, value + step);
}

void hideAtOnce(CanvasGroup& group) {
  group.alpha = 0;
  group.object().setActive(false);
}

// Fades the group in or out by one frame's step.
void fade(CanvasGroup& group, bool isWanted, float time) {
  group.alpha = towards(group.alpha, isWanted ? 1 : 0, 1 / time);
  group.object().setActive(isWanted || group.alpha > 0);
}

void light(Image& portrait, bool isDim) {
  const float brightness = towards(portrait.color().r, isDim ? gray : 1, (1 - gray) / changeTime);
  portrait.setColor({brightness, brightness, brightness});
}

CanvasGroup& tagOf(const Text& name) { return *name.object().get<CanvasGroup>(); }

// A different name fades in from transparent.
void setNameTxt(Text& nameTxt, const std::string& name) {
  const std::string shown = name == "0" ? "" : name;
  if (nameTxt.text() != shown) hideAtOnce(tagOf(nameTxt));
  nameTxt.setText(shown);
}

// Removes the last speaker at once if another one takes the same side.
void makeRoom(Text& nameTxt, Image& portrait, const std::string& nextName) {
  if (nameTxt.text().empty() || nameTxt.text() == nextName) return;
  setNameTxt(nameTxt, "");
  portrait.setSprite(nullptr);
}

void SetImg(Image& portrait, const std::string& character) {
  if (hasPortrait(character)) portrait.setSprite(Resources::Load<Sprite>("hero/" + character));
}

}  // namespace

void TalkEvent::SetKind(KIND value) {
  kind = value;
  textTyper = object().getInParents<TextTyper>();
  if (!textTyper) textTyper = object().add<TextTyper>();
  textTyper->textComp = ChatTxt;
}

void TalkEvent::StartTalk(const std::string& left, const std::string& right, int leftDim, int rightDim,
                          const std::string& leftName, const std::string& rightName, DESCRIPTION_TYPE type,
                          const std::string& description) {
  object().setActive(true);
  breakOff();
  makeRoom(*leftNameTxt, *image_left, leftName);
  makeRoom(*rightNameTxt, *image_right, rightName);
  isOpen = isLineDue = true;
  running = start(SetTextPrompt({left, leftDim != 0, leftName}, {right, rightDim != 0, rightName}, type, description));
}

Sequence TalkEvent::SetTextPrompt(Speaker left, Speaker right, DESCRIPTION_TYPE type, std::string description) {
  if (playBack) co_await seconds(openingTime);
  textTyper->begin();
  ChatTxt->setAlign(type == SYSTEM ? upperCenter : upperLeft);
  co_await SetText(left, right);
  co_await textTyper->play(framed(description, type), type == SYSTEM);
  isLineDue = false;

  if (kind == EVENT_SCENE) co_return co_await goOnWithStory();
  if (kind == UI_MSG) co_return;
  TutorialManager::Instance()->isPlay = false;
  if (ArrowDirectionObject) ArrowDirectionObject->setActive(isTouchedAnywhere);
}

// Shows the portraits, then the speaker's name. A bright portrait is the speaker rather than a character without a
// portrait.
Sequence TalkEvent::SetText(Speaker left, Speaker right) {
  onLeft = left;
  onRight = right;
  SetImg(*image_left, left.character);
  SetImg(*image_right, right.character);
  co_await seconds(changeTime);

  const bool isLeftLit = hasPortrait(left.character) && !left.isDim;
  const bool isRightLit = hasPortrait(right.character) && !right.isDim;
  const bool leftSpeaks = isLeftLit || (!isRightLit && isNameOnly(left.character));
  const bool rightSpeaks = !leftSpeaks && (isRightLit || isNameOnly(right.character));
  setNameTxt(*leftNameTxt, leftSpeaks ? left.name : "");
  setNameTxt(*rightNameTxt, rightSpeaks ? right.name : "");
}

Sequence TalkEvent::goOnWithStory() {
  co_await seconds(readingTime);
  const Ref<EventSceneHandler> story = object().getInParents<EventSceneHandler>();
  if (story->getNextDescriptionKind() == StageEventScript::DESCRIPTION_KIND::FADE_OUT && !story->isExistNextEvent())
    story->Done();
  else
    story->PlayNextEvent();
}

void TalkEvent::onFrame() {
  const float time = isOpen ? openingTime : changeTime;
  fade(*Back, isOpen, time);
  if (kind != UI_MSG) fade(*BottomBackground_buttonImage, isOpen, time);  // with UI_MSG the caller shows and hides it
  fade(*Char_left, hasPortrait(onLeft.character), changeTime);
  fade(*Char_right, hasPortrait(onRight.character), changeTime);
  light(*image_left, onLeft.isDim);
  light(*image_right, onRight.isDim);
  for (const Ref<Text>& name : {leftNameTxt, rightNameTxt}) fade(tagOf(*name), !name->text().empty(), changeTime);

  const bool takesPointer = input().pointerWentDown() && !as<Button>(selectedControl());
  if (kind == EVENT_SCENE && (takesPointer || input().pressed(Key::Enter) || input().pressed(Key::Space)))
    textTyper->SetFullText();
}

void TalkEvent::clear() {
  onLeft = onRight = {};
  hideAtOnce(*Char_left);
  hideAtOnce(*Char_right);
  setNameTxt(*leftNameTxt, "");
  setNameTxt(*rightNameTxt, "");
  ArrowDeactive();
}

void TalkEvent::ArrowDeactive() {
  if (ArrowDirectionObject) ArrowDirectionObject->setActive(false);
}

void TalkEvent::Deactive() {
  if (!object().activeInTree()) return hide();
  breakOff();
  running = start(closing());
}

Sequence TalkEvent::closing() {
  isOpen = false;
  onLeft.character = onRight.character = "0";
  setNameTxt(*leftNameTxt, "");
  setNameTxt(*rightNameTxt, "");
  co_await seconds(changeTime);
  hide();
}

void TalkEvent::hide() {
  clear();
  hideAtOnce(*Back);
  hideAtOnce(*BottomBackground_buttonImage);
  object().setActive(false);
}

void TalkEvent::MakeBubble(const std::string& text, const GameObject& target) {
  if (!target) return;
  object().setActive(true);
  destroy(bubble);
  bubble = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("talk_02"));
  bubble->get<BubbleTalkHandler>()->InitBubble(true);
  bubble->get<BubbleTalkHandler>()->StandOver(target, bubbleHeight);
  bubble->get<BubbleTalkHandler>()->SetBubbleText(text, false);
  bubbling.stop();
  bubbling = start(showBubble(target));
}

Sequence TalkEvent::showBubble(GameObject target) {
  for (float time = 0; time < readingTime && target; time += gameClock().frameTime) co_await nextFrame();
  BubbleEnd();
}

void TalkEvent::BubbleEnd() {
  destroy(std::exchange(bubble, nullptr));
  if (const Ref<EventSceneHandler> story = object().getInParents<EventSceneHandler>()) story->PlayNextEvent();
}

// Ends a line that was being typed when the panel was hidden. Otherwise a story would wait for it indefinitely.
void TalkEvent::onDisabled() {
  destroy(std::exchange(bubble, nullptr));
  isLineDue = false;
  if (textTyper) textTyper->stop();
}

void TalkEvent::breakOff() {
  running.stop();
  isLineDue = false;
  textTyper->stop();
  ChatTxt->setText("");
  ArrowDeactive();
}
