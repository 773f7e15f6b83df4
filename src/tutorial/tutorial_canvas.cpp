#include "tutorial/tutorial_canvas.h"

#include <algorithm>
#include <array>

#include "battle/story/event_scene_handler.h"
#include "core/ui/popup_message.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/spotlight.h"
#include "lobby/ui_view_manager.h"
#include "net/http_agent.h"
#include "tutorial/talk_event.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(TutorialCanvas)

namespace {

// Durations in seconds.
constexpr float skipDelay = 0.6f;
constexpr float shortestStep = 0.5f;
// A completed step accepts presses again after that time, in case its action led nowhere.
constexpr float rearmTime = 5;

// Positions are relative to the centre of the screen, y upwards.
constexpr Vec2 tableScreen{1280, 720};  // the size of screen that the table of tutorials refers to
constexpr float holePerRange = 3;
// The page, with the speaker and the name tag on the left. For a speaker on the right they are mirrored.
constexpr Rect pageArea{-420, -352, 840, 146}, speakerArea{-604, -364, 200, 300}, nameArea{-388, -206, 88, 22};
constexpr float pageGap = 28, highestLift = 436;
constexpr Vec2 skipFromCorner{80, 40};
constexpr float smallLight = 150;  // the hand would cover a narrower light, so only its fingertip reaches in
constexpr Vec2 handOnLight{14, -14}, handBesideLight{34, -24};
constexpr float handMargin = 4;

Rect litArea(const TutorialScript& step, float screenWidth) {
  using enum TutorialScript::ANCHOR_X;
  const float spare = (screenWidth - tableScreen.x) / 2;
  const float shift = step.anchor_x == LEFT ? -spare : step.anchor_x == RIGHT ? spare : 0;
  const Vec2 point{float(step.light_url_x) - tableScreen.x / 2 + shift, tableScreen.y / 2 - float(step.light_url_y)};
  if (step.light_range != 0) {
    const float side = holePerRange * float(step.light_range);
    return {point.x - side / 2, point.y - side / 2, side, side};
  }
  const float height = float(step.light_under_url_y - step.light_url_y);
  return {point.x, point.y - height, float(step.light_under_url_x - step.light_url_x), height};
}

bool overlap(Rect a, Rect b) { return a.x < b.right() && b.x < a.right() && a.y < b.top() && b.y < a.top(); }

Rect mirrored(Rect area) { return {-area.right(), area.y, area.width, area.height}; }

void showAt(const GameObject& element, Rect area) {
  element->rectangle()->setSize({area.width, area.height});
  element->rectangle()->setAnchoredPosition(area.center());
  element->setActive(true);
}

// Fills `texts` into the line. If the line needs more than there are, it stays as it is.
std::string filled(const std::string& line, const std::vector<std::string>& texts) {
  try {
    return formatAll(line, std::vector<FormatArgument>(texts.begin(), texts.end()));
  } catch (const FormatError&) {
    return line;
  }
}

bool hasSkipButton(const TutorialScript& step) {
  return step.skip == TutorialScript::SKIP::PASS && step.background_Number != TutorialScript::BACKGROUND::HERO_SELECT;
}

std::string getName(const std::string& character, const std::string& name) {
  return EventSceneHandler::GetCharacterName(character == "1", name);
}

}  // namespace

void TutorialCanvas::onCreated() { talkevent->SetKind(TalkEvent::TUTORIAL); }

void TutorialCanvas::onFrame() {
  startTime += gameClock().frameTime;
  const bool isRearmed = state == State::Complete && startTime > rearmTime && !findFirst<HttpAgent>();
  if (isRearmed) state = State::Waiting;
  if (isRearmed || (state == State::Waiting && screen != object().rectangle()->size()))
    if (const auto step = TutorialScript::GET(TutorialManager::Instance()->getTutorialID())) arrange(*step);
  // A message box, e.g. about a refused request, lies below the overlay. The overlay hides until the player has closed
  // it.
  CanvasGroup& all = *object().get<CanvasGroup>();
  all.touch = !findFirst<PopupMessage>();
  all.alpha = all.touch ? 1 : 0;
}

void TutorialCanvas::enter(State next) {
  state = next;
  startTime = 0;
  cancelAll();
  talkevent->ArrowDeactive();
}

void TutorialCanvas::open(const TutorialScript& step) {
  enter(State::Starting);
  if (!hasSkipButton(step)) SkipButtion->setActive(false);
  object().setActive(true);
}

void TutorialCanvas::setTutorial(const TutorialScript& step, const std::vector<std::string>& paramList) {
  enter(State::Waiting);
  clearUI();
  arrange(step);
  if (hasSkipButton(step)) after(skipDelay, &TutorialCanvas::ShowSkipButton);
  if (step.left_hero != 0) FocusArea->setActive(false);  // the view for choosing a hero needs the presses

  if (step.position == TutorialScript::POSITION::STAGE_BOTTOM) return StartTalkEvent(step, paramList);
  talkevent->Deactive();
  after(step.left_hero != 0 ? 0 : hidePlayTime, &TutorialCanvas::SetIsPlay);
}

void TutorialCanvas::arrange(const TutorialScript& step) {
  screen = object().rectangle()->size();
  const Rect lit = step.IsAlhaPanel() ? litArea(step, screen.x) : Rect();
  if (step.IsAlhaPanel()) light(step, lit);
  keepClearOf(lit, step.character_right != "0");
}

void TutorialCanvas::light(const TutorialScript& step, Rect lit) {
  const bool isRound = step.light_range != 0;
  const GameObject& hole = isRound ? AlphaPanel : AlphaRectPanel;
  showAt(hole, lit);
  DarkPanel->round = isRound;
  DarkPanel->light(hole);
  const bool isForPlayer = step.select == TutorialScript::SELECT::MOD_EQUIP;
  DarkPanel->open = isForPlayer;
  darken();

  FocusArea->setActive(!isForPlayer);
  if (isForPlayer || step.select == TutorialScript::SELECT::NO_EVENT)
    return showAt(isRound ? FocusAreaEffect : FocusRectAreaEffect, lit);
  const GameObject& effect = isRound ? ClickPointEffect : ClickRectEffect;
  const Vec2 hand = lit.width < smallLight ? handBesideLight : handOnLight;
  // Space up to the edge of the screen, so that the hand stays visible.
  const float room = screen.x / 2 - lit.right() - handMargin;
  effect->find("Hand")->rectangle()->setAnchoredPosition({std::min(hand.x, room), hand.y});
  showAt(effect, lit);
  showAt(ClickPoint, lit);
  FocusArea->setActive(false);
}

// Moves the page and its speaker above the lit area, if they would cover it. The skip button is on the side without the
// speaker, in the lower corner, or in the upper one if it would cover the lit area.
void TutorialCanvas::keepClearOf(Rect lit, bool isSpeakerRight) {
  const bool isCovered = std::ranges::any_of(std::array{pageArea, speakerArea, nameArea}, [&](Rect area) {
    return overlap(lit, isSpeakerRight ? mirrored(area) : area);
  });
  const float lift = lit.top() + pageGap - pageArea.y;
  tutorial_stage_story->rectangle()->setShift({0, isCovered && lift <= highestLift ? lift : 0});

  Rectangle& skip = *SkipButtion->rectangle();
  const Vec2 place = (screen / 2.f - skipFromCorner) * Vec2(isSpeakerRight ? -1 : 1, -1);
  const Vec2 corner = place - skip.size() / 2.f;
  const bool isInTheWay = overlap(lit, {corner.x, corner.y, skip.width(), skip.height()});
  skip.setAnchoredPosition({place.x, isInTheWay ? -place.y : place.y});
}

void TutorialCanvas::darken() {
  DarkPanel->cancelAll();
  DarkPanel->fade(1, 0);
  DarkPanel->object().setActive(true);
}

void TutorialCanvas::clearUI() {
  DarkPanel->object().setActive(false);
  clearFocusUI();
}

void TutorialCanvas::clearFocusUI() {
  HideEffect();
  for (const GameObject& part : {AlphaPanel, AlphaRectPanel, ClickPoint, FocusRectAreaEffect}) part->setActive(false);
  FocusArea->setActive(true);
}

// Brightens as slowly as the darkness of an upgrade comes, so that the screen doesn't flash between the two.
void TutorialCanvas::stepAside() {
  constexpr float fadeTime = 0.2f;  // seconds
  talkevent->Deactive();
  clearFocusUI();
  DarkPanel->fade(0, fadeTime);
  DarkPanel->after(fadeTime, [dark = DarkPanel] { dark->object().setActive(false); });
}

void TutorialCanvas::HideEffect() {
  for (const GameObject& effect : {FocusAreaEffect, ClickRectEffect, ClickPointEffect}) effect->setActive(false);
}

void TutorialCanvas::StartTalkEvent(const TutorialScript& step, const std::vector<std::string>& paramList) {
  talkevent->playBack = !talkevent->object().active();
  talkevent->isTouchedAnywhere = !ClickPoint->active();
  talkevent->StartTalk(step.character_left, step.character_right, int(step.character_left_alpha),
                       int(step.character_right_alpha), getName(step.character_left, step.character_left_name),
                       getName(step.character_right, step.character_right_name), step.description_type,
                       filled(step.description, paramList));
}

void TutorialCanvas::ShowSkipButton() { SkipButtion->setActive(true); }
void TutorialCanvas::SetIsPlay() { TutorialManager::Instance()->isPlay = false; }

void TutorialCanvas::clickCanvas() {
  if (!ClickPoint->active()) clickLight();
}

// The first press shows the whole line, the second completes the step.
void TutorialCanvas::clickLight() {
  TutorialManager& tutorial = *TutorialManager::Instance();
  if (state != State::Waiting || std::exchange(tutorial.isTextTyping, false)) return;
  if (tutorial.isPlay || startTime < shortestStep) return;
  if (const Ref<UIViewManager> views = UIViewManager::Instance(); views && views->IsChangingView()) return;
  complete();
}

void TutorialCanvas::complete() {
  if (state != State::Waiting) return;
  clearFocusUI();  // another screen may open before the reply brings the next step
  enter(State::Complete);
  SetIsPlay();  // in case the player was faster than the timer that `enter` has cancelled
  TutorialManager::Instance()->goNext();
}

void TutorialCanvas::OnClickSkipButton() {
  if (state != State::Waiting) return;
  enter(State::Complete);
  SkipButtion->setActive(false);
  TutorialManager::Instance()->goSkip();
}

void TutorialCanvas::close(bool immediately) {
  if (!object().active()) return;
  enter(State::Closed);
  stepAside();
  if (immediately) return hide();
  after(hidePlayTime, &TutorialCanvas::hide);
}

void TutorialCanvas::hide() {
  talkevent->hide();
  SkipButtion->setActive(false);
  object().setActive(false);
  UserData::Instance()->UpdateData();  // a step may have shown another sync than the player's
  TutorialManager::Instance()->goEventTutorial();
}
