#include "battle/hud/bubble_talk_handler.h"

#include "battle/loading/factory_manager.h"
#include "engine/base/utf16.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BubbleTalkHandler)

namespace {

constexpr float lineWidth = 120, widthBeforeDots = 105;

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

float BubbleTalkHandler::widthOf(const std::string& line) const {
  bubbleText->setText(line);
  return bubbleText->preferredWidth();
}
