/*
 * Implements four widgets that work independently of each other: a countdown made of digit
 * sprites, the effects on a skill's icon, the counters for collected resources and a scrolling
 * text log. Effects that end by themselves are restarted when triggered again, so that an older
 * timer can't cut off a newer effect. The log places all its lines anew after each addition.
 */
#include "battle/hud/battle_widgets.h"

#include <algorithm>
#include <cmath>

#include "battle/loading/battle_mode.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(DescBuffTimerHandler)
REGISTER(SkillIconEffectHandler)
REGISTER(ResourcePanel)
REGISTER(BattleLog)

namespace {

constexpr float flareSeconds = 2;
constexpr float borderAfterUse = 0.86f;  // alpha
constexpr int countedDown = 5;

constexpr float blinkSeconds = 1;
constexpr int testLines = 250;

// Rounds up and stops at 9, the highest single digit: 3.2 gives 4, and 12 gives 9.
std::size_t digitOf(float value) { return std::size_t(std::min(std::ceil(value), 9.f)); }

// Returns 0 if no stage is chosen.
std::size_t raceOfTheStage() {
  const TableRow<StageDataScript> stage = StageDataScript::GET(battleMode().stage);
  const TableRow<StageUnitScript> leader = stage ? StageUnitScript::GET(stage->HeroID) : nullptr;
  return leader ? std::size_t(leader->race) : 0;
}

}  // namespace

// Above one second a single digit is shown, in the last second a group of images, and at 0 or
// below nothing. For 0.35 the group gets 0 in its first image and 4 in its third, since 3.5 tenths
// are rounded up; the image between them keeps its sprite.
void DescBuffTimerHandler::setTimer(float sec) {
  const bool isLastSecond = sec > 0 && sec <= 1;
  time->object().setActive(sec > 1);
  for (const Ref<Image>& part : times) part->object().setActive(isLastSecond);
  if (sec > 1) time->setSprite(nos.at(digitOf(sec)));
  if (!isLastSecond) return;
  times.at(0)->setSprite(nos.at(0));
  times.at(2)->setSprite(nos.at(digitOf(sec * 10)));
}

// ---- SkillIconEffectHandler

void SkillIconEffectHandler::setPassive(bool isOn) {
  // Also ends a flare that is showing. The border goes off whatever `isOn` is; setActive brings it
  // back.
  turnOff();
  passiveEff->setActive(isOn);
  border->setEnabled(false);
}

void SkillIconEffectHandler::setActive() {
  border->setEnabled(true);
  passiveEff->setActive(false);
}

// Shows what is left only for the last five: 7 of 10 shows "3", while 4 of 10 leaves 6 and shows
// nothing. When none is left the text is empty too.
void SkillIconEffectHandler::showCount(int cur, int tot) {
  const int left = tot - cur;
  count->setText(left >= 1 && left <= countedDown ? std::to_string(left) : "");
}

void SkillIconEffectHandler::setSkillUseEffect() {
  fullEff->setActive(true);
  // Without this, a second use within two seconds would have its flare ended by the timer of the
  // first.
  cancel(&SkillIconEffectHandler::turnoffFullEffect);
  after(flareSeconds, &SkillIconEffectHandler::turnoffFullEffect);
}

void SkillIconEffectHandler::turnoffFullEffect() {
  fullEff->setActive(false);
  border->setAlpha(borderAfterUse);
}

void SkillIconEffectHandler::turnOff() {
  passiveEff->setActive(false);
  fullEff->setActive(false);
}

// Unlike turnOff, also clears the border and the number, so nothing of this widget's effects
// remains on the icon.
void SkillIconEffectHandler::turnOffDie() {
  turnOff();
  border->setEnabled(false);
  count->setText("");
}

// ---- ResourcePanel

void ResourcePanel::onStarted() {
  goldCount = stoneCount = soulCount = 0;
  // Races count from 1, so race 1 takes stoneSprites[0]. With 0 or a race beyond the list the
  // image keeps its sprite.
  if (const std::size_t race = raceOfTheStage(); race >= 1 && race <= stoneSprites.size())
    stoneImg->setSprite(stoneSprites[race - 1]);
  showCounts();
}

// Types 3 to 5 share the stone counter: type 4 with 2 pieces adds 2 to stoneCount and blinks
// effect 2. Other types outside 1 to 5 change nothing.
void ResourcePanel::AddReSource(int type, int num) {
  if (type == 1) count(goldCount, num, 0);
  if (type == 2) count(soulCount, num, 1);
  if (type >= 3 && type <= 5) count(stoneCount, num, 2);
  showCounts();
}

void ResourcePanel::count(int& counter, int num, std::size_t flash) {
  counter += num;
  // Stops the earlier blink, which would otherwise hide the effect before the new second is over.
  blinks[flash].stop();
  blinks[flash] = start(EatBlink(itemEatEffacts.at(flash)));
}

void ResourcePanel::showCounts() const {
  goldText->setText("x" + std::to_string(goldCount));
  stoneText->setText("x" + std::to_string(stoneCount));
  soulText->setText("x" + std::to_string(soulCount));
}

Sequence ResourcePanel::EatBlink(GameObject flash) {
  flash->setActive(true);
  co_await seconds(blinkSeconds);
  flash->setActive(false);
}

// ---- BattleLog

void BattleLog::onCreated() {
  _scrollBar->object().rectangle()->setWidth(_scrollBarWidth);
  _scrollBar->setHandle(1);
  // AddLog and SetHeight use this width, so it has to be set before the first line is added.
  _scrollViewWidth = object().rectangle()->width() - _scrollBarWidth;
}

void BattleLog::AddLog(const std::string& text) {
  const GameObject line = _logs.emplace_back(copy(_logPreb, _scrollView));
  line->setActive(true);
  line->get<Text>()->setText(text);
  line->rectangle()->setWidth(_scrollViewWidth - float(_xPadding));
  SetHeight(false);
}

// Stacks the lines with padding above each: with a padding of 5, two lines of height 20 start at 5
// and 30, and the content is 50 high. `isFold` only flips the sign of the offsets. If the content
// fits into the view, its position is left alone.
void BattleLog::SetHeight(bool isFold) {
  float height = 0;
  for (const GameObject& line : _logs) {
    height += float(_yPadding);
    line->rectangle()->setAnchoredPosition({float(_xPadding), isFold ? height : -height});
    height += line->rectangle()->height();
  }
  Rectangle& content = *_scrollView->rectangle();
  content.setSize({_scrollViewWidth, height});
  // Scrolls to the end.
  if (const float beyond = height - object().rectangle()->height(); beyond > 0)
    content.setAnchoredPosition({0, beyond});
}

void BattleLog::TestAdd(const std::string& text) {
  for (int i = 0; i < testLines; ++i) AddLog(text);
}
