#include "battle/hud/bubble_talk_handler.h"

#include <algorithm>

#include "battle/flow/current_battle.h"
#include "battle/fx/actor_node.h"
#include "battle/fx/camera_manager.h"
#include "engine/draw/line_starts.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BubbleTalkHandler)

namespace {

constexpr float lineWidth = 120, widthBeforeDots = 105;
constexpr float overGauge = 0.2f;                // keeps a tall speaker's hit-point gauge visible
constexpr float sideMargin = 8, topMargin = 56;  // the battle's clock and buttons lie along the top
constexpr float tailMargin = 20;                 // from the bubble's edge to the tail's middle

std::string_view trimmed(std::string_view row) {
  while (!row.empty() && (row.back() == ' ' || row.back() == '\n')) row.remove_suffix(1);
  return row;
}

void dropLastLetter(std::string& text) {
  const auto isWithin = [](char byte) { return (byte & 0xC0) == 0x80; };  // continuation byte in UTF-8
  while (text.size() > 1 && isWithin(text.back())) text.pop_back();
  text.pop_back();
}

}  // namespace

void BubbleTalkHandler::InitBubble(bool isEventScene) {
  speaker_ = nullptr;
  bubbleText->setFontSize(isEventScene ? 13 : 15);
  animator->setEnabled(!isEventScene);
  ShowParts(true);  // the bubble's last user may have hidden them
  object().setParent(battle::hub()->BubbleUI, Keep::World);
  object().setLocalScale(Vec3(1));
}

void BubbleTalkHandler::ShowParts(bool isShown) {
  if (parts.empty()) parts = object().getAllInChildren<Graphic>();
  for (const Ref<Graphic>& part : parts) part->setEnabled(isShown);
}

void BubbleTalkHandler::SetBubbleText(const std::string& speech, bool isAbbreviation) {
  const std::vector<std::size_t> starts = lineStarts(speech, bubbleText->fontSize(), lineWidth);
  std::string text;
  text.reserve(speech.size() + starts.size());
  for (std::size_t i = 0; i < starts.size(); ++i) {
    const bool isLast = i + 1 == starts.size() || (isAbbreviation && i == 1);
    const std::size_t end = isLast ? speech.size() : starts[i + 1];
    const std::string_view line = trimmed(std::string_view(speech).substr(starts[i], end - starts[i]));
    if (i > 0) text += '\n';
    if (i > 0 && isAbbreviation)
      text += shortened(std::string(line));
    else
      text += line;
    if (isLast) break;
  }
  bubbleText->setText(text);
}

std::string BubbleTalkHandler::shortened(std::string line) const {
  if (widthOf(line) <= widthBeforeDots) return line;
  while (widthOf(line) > widthBeforeDots) dropLastLetter(line);
  return line + "...";
}

void BubbleTalkHandler::StandOver(const GameObject& speaker, float height) {
  const float crown = ActorNode::headHeightOf(*speaker);
  speaker_ = speaker;
  height_ = crown > height ? crown + overGauge : height;
}

void BubbleTalkHandler::onFrameEnd() {
  if (!speaker_) return;
  const Vec3 feet = speaker_->position();
  const Vec2 spot(battle::camera()->getUICameraPos(feet + axis::up * height_));
  const Vec2 size = object().rectangle()->size(), edge = canvasSize() / 2.f;
  const float half = size.x / 2, reach = std::max(0.f, edge.x - sideMargin - half);
  const float standsAt = battle::camera()->getUICameraPos(feet).x;
  const float outside = standsAt - std::clamp(standsAt, -edge.x, edge.x);
  const float x = std::clamp(spot.x, -reach, reach) + outside;
  object().setPosition({x, std::min(spot.y, edge.y - topMargin - size.y), 0});
  const float mostShift = std::max(0.f, half - tailMargin);
  tail->rectangle()->setShift({std::clamp(spot.x - x, -mostShift, mostShift), 0});
}

float BubbleTalkHandler::widthOf(const std::string& line) const {
  bubbleText->setText(line);
  return bubbleText->preferredWidth();
}
