#include "battle/hud/bubble_talk_handler.h"

#include <algorithm>

#include "battle/fx/actor_node.h"
#include "battle/fx/camera_manager.h"
#include "battle/loading/factory_manager.h"
#include "engine/base/utf16.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BubbleTalkHandler)

namespace {

constexpr float lineWidth = 120, widthBeforeDots = 105;
constexpr float overGauge = 0.2f;                // a tall one's hit points stand right on his crown
constexpr float halfFigure = 40;                 // so far beyond the edge, a speaker is still in sight
constexpr float sideMargin = 8, topMargin = 56;  // the battle's clock and buttons lie along the top
constexpr float tailMargin = 20;                 // from the card's end to the tail's middle

std::string takeLetter(std::string_view& text) {
  const std::string_view before = text;
  takeCharacter(text);
  return std::string(before.substr(0, before.size() - text.size()));
}

// Takes the word that is begun off the end of a line, unless it is the only one.
std::string takeLastWord(std::string& line) {
  const std::size_t space = line.rfind(' ');
  if (space == line.npos || space == 0) return "";
  const std::string word = line.substr(space + 1);
  line.resize(space);
  return word;
}

}  // namespace

void BubbleTalkHandler::InitBubble(bool isEventScene) {
  crown.reset();
  bubbleText->setFontSize(isEventScene ? 13 : 15);
  animator->setEnabled(!isEventScene);
  ShowParts(true);  // the last to use it may have hidden them
  object().setParent(FactoryManager::Instance()->ResourceManager->BubbleUI, Keep::World);
  object().setLocalScale(Vec3(1));
}

void BubbleTalkHandler::ShowParts(bool isShown) {
  if (parts.empty()) parts = object().getAllInChildren<Graphic>();
  for (const Ref<Graphic>& part : parts) part->setEnabled(isShown);
}

void BubbleTalkHandler::SetBubbleText(const std::string& speech, bool isAbbreviation) {
  std::string ended, line;
  line.reserve(speech.size());
  for (std::string_view rest = speech; !rest.empty();) {
    const std::string letter = takeLetter(rest);
    const std::size_t before = line.size();
    line += letter;
    const float width = widthOf(line);
    const bool fits = letter != "\n" && (width <= lineWidth || before == 0);
    const bool isCutOff = isAbbreviation && !ended.empty() && width > widthBeforeDots;
    if (fits && !isCutOff) continue;
    line.resize(before);
    if (isCutOff) {
      line += "...";
      break;
    }
    const std::string next = letter == " " || letter == "\n" ? "" : takeLastWord(line) + letter;
    ended.append(line).append(1, '\n');
    line = next;
  }
  bubbleText->setText(ended.append(line));
}

void BubbleTalkHandler::StandOver(const SceneObject& speaker, float height) {
  if (!crown) crown = ActorNode::crownOf(speaker);
  const Vec3 head = speaker.position() + axis::up * (*crown > height ? *crown + overGauge : height);
  const Vec2 spot(FactoryManager::Instance()->CameraManager->getUICameraPos(head));
  const Vec2 size = object().rectangle()->size(), edge = canvasSize() / 2.f;
  const float half = size.x / 2, reach = std::max(0.f, edge.x - sideMargin - half);
  const float farthest = half + sideMargin + halfFigure;
  const float aside = std::clamp(std::clamp(spot.x, -reach, reach) - spot.x, -farthest, farthest);
  object().setPosition({spot.x + aside, std::min(spot.y, edge.y - topMargin - size.y), 0});
  const float mostShift = std::max(0.f, half - tailMargin);
  tail->rectangle()->setShift({std::clamp(-aside, -mostShift, mostShift), 0});
}

float BubbleTalkHandler::widthOf(const std::string& line) const {
  bubbleText->setText(line);
  return bubbleText->preferredWidth();
}
