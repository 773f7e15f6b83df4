/*
 * Turns buff messages into cards that float over units, taken from the object pool and given back
 * after use. CheckBuffText shows a text straight away or, if a text that follows the unit is no
 * older than delay, queues it; onFrame shows queued texts once the turn is free. onFrameEnd
 * returns finished cards, ages the rest and places those that follow a unit. The age of a shown
 * text decides when the next may come, whether it is still visible and when it ends.
 */
#include "battle/buffs/buff_text_manager.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_node.h"
#include "battle/fx/camera_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/assets/object_pool.h"
#include "engine/motion/animator.h"
#include "engine/scene/clock.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BuffTextManager)

namespace {

// Times in seconds.
constexpr float lifetime = 2;
constexpr float faded = 1.3f;  // by then the template's animation has faded the text out, and its place is free
constexpr float longestWait = 2.5f;

// Lengths in units of the interface.
constexpr float bigSize = 27, usualSize = 18;
constexpr Vec2 gap{12, 4};     // between two texts
constexpr float earshot = 90;  // vertical distance within which neighbours don't repeat the same text

bool isOnField(const GameObject& unit) { return unit && unit->activeInTree(); }

GameObject chestOf(const GameObject& unit) {
  const Ref<ActorNode> nodes = unit->get<ActorNode>();
  const GameObject chest = nodes ? nodes->GetNode(ActorNode::Type::ModelChest) : nullptr;
  return chest ? chest : unit;
}

Vec2 onScreen(const SceneObject& anchor) { return Vec2(battle::camera()->getUICameraPos(anchor.position())); }

}  // namespace

void BuffTextManager::CheckBuffText(const GameObject& target, TEXT_TYPE type, const std::string& text, bool isBigSize,
                                    bool isNeedCheckKind, Unit::BUFF_KIND kind) {
  if (!isOnField(target)) return;
  if (!isTurnTaken(target)) return show(target, type, text, isBigSize, true);
  // Skips a text that is waiting already: under many hits, texts come faster than they can be shown.
  const bool isAlreadyWaiting = std::ranges::any_of(
      waiting, [&](const Waiting& other) { return other.unit == target && other.type == type && other.text == text; });
  if (!isAlreadyWaiting) waiting.push_back({target, type, text, isBigSize, isNeedCheckKind, kind});
}

void BuffTextManager::CheckBuffText(const GameObject& target, bool isPositive, const std::string& text,
                                    bool isBigSize) {
  if (target) show(target, isPositive ? TEXT_TYPE::BUFF : TEXT_TYPE::DEBUFF, text, isBigSize, false);
}

void BuffTextManager::onFrameEnd() {
  std::erase_if(shown, [](const Shown& text) {
    if (!text.isOver()) return false;
    ObjectPool::Instance()->doDestroy(text.object);
    return true;
  });
  const float elapsed = gameClock().frameTime;
  for (auto text = shown.begin(); text != shown.end(); ++text) {
    text->age += elapsed;
    if (!text->follows || !text->isSeen()) continue;
    text->home = onScreen(*text->anchor);
    // The span holds the texts before this one, which are older: the third text yields to the
    // first two, the first to none. This keeps two texts from dodging each other at once.
    text->giveWayTo(std::span(shown.begin(), text), elapsed);
    text->object->setPosition(text->place());
  }
}

void BuffTextManager::onFrame() {
  std::erase_if(waiting, [](Waiting& text) {
    text.age += gameClock().frameTime;
    return text.age > longestWait || !text.isStillRelevant();
  });
  for (auto text = waiting.begin(); text != waiting.end();) {
    // A text that has just been shown takes its unit's turn, so if two wait for one unit, the
    // second stays here until the first is older than delay, 0.4 seconds by default.
    if (isTurnTaken(text->unit)) {
      ++text;
      continue;
    }
    show(text->unit, text->type, text->text, text->isBigSize, true);
    text = waiting.erase(text);
  }
}

bool BuffTextManager::isTurnTaken(const GameObject& unit) const {
  return std::ranges::any_of(shown,
                             [&](const Shown& text) { return text.follows && text.unit == unit && text.age <= delay; });
}

void BuffTextManager::show(const GameObject& unit, TEXT_TYPE type, const std::string& text, bool isBigSize,
                           bool follows) {
  // Retires the unit's previous text: at age 2 isSeen is false at once, and the next onFrameEnd
  // gives the card back.
  if (follows)
    for (Shown& last : shown)
      if (last.follows && last.unit == unit) last.age = lifetime;
  const GameObject card = GetBuffText();
  if (!card) return;
  const Ref<Text> words = card->getInChildren<Text>();
  words->setColor(GetColor(type));
  words->setText(text);
  words->setFontSize(isBigSize ? bigSize : usualSize);
  if (const auto animator = card->getInChildren<Animator>()) animator->setTrigger("On");

  Shown fresh{{}, card, follows, unit, chestOf(unit), words};
  // Measured after the text and font size are set, since the width depends on both. A usual text
  // 80 wide takes up 92 by 22.
  fresh.size = Vec2(words->preferredWidth(), words->fontSize()) + gap;
  fresh.home = onScreen(*fresh.anchor);
  fresh.settleAmong(shown);
  card->setPosition(fresh.place());
  // An echo is hidden but still enters shown, so one that follows its unit takes up the turn as
  // usual.
  words->setEnabled(!isEcho(fresh));
  shown.push_back(std::move(fresh));
}

// Whether a neighbour shows the same text already: a skill often gives a whole group the same buff.
bool BuffTextManager::isEcho(const Shown& text) const {
  // Compares with visible texts no older than delay, so a hidden echo can't hide a further one.
  // Homes at heights 200 and 280 are 80 apart and count as neighbours if they share a column; 200
  // and 290 don't, as 90 is not below earshot.
  return std::ranges::any_of(shown, [&](const Shown& other) {
    return other.age <= delay && other.isSeen() && other.unit != text.unit && other.sharesColumnWith(text) &&
           std::abs(other.home.y - text.home.y) < earshot && other.words->text() == text.words->text();
  });
}

Color BuffTextManager::GetColor(TEXT_TYPE type) const {
  return type == TEXT_TYPE::DEBUFF ? debuffColor : type == TEXT_TYPE::RESISTANCE ? resistColor : buffColor;
}

GameObject BuffTextManager::GetBuffText() const {
  const Ref<StageResourceManager> hub = object().get<StageResourceManager>();
  const GameObject card = ObjectPool::Instance()->doInstantiate(hub->BuffText);
  if (!card) return {};
  card->setParent(hub->BuffTextUI);
  card->setLocalScale(Vec3(1));
  return card;
}

bool BuffTextManager::Waiting::isStillRelevant() const {
  if (!isOnField(unit) || unit->get<StageUnitStatus>()->isDie()) return false;
  return !isNeedCheckKind || unit->get<StageBuffHandler>()->getBuffExist(kind);
}

// The anchor matters only to a text that follows: one that was placed once doesn't end early when
// its unit leaves the field.
bool BuffTextManager::Shown::isOver() const { return age >= lifetime || !object || (follows && !isOnField(anchor)); }

// Also false for an echo, whose words are disabled, so onFrameEnd doesn't move it.
bool BuffTextManager::Shown::isSeen() const { return age < faded && words && words->isEnabled(); }
