#include "battle/hud/bubble_talk_handler.h"

#include "battle/setup/loading/factory_manager.h"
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
  // The last to use it may have hidden its parts.
  for (const Ref<Graphic>& part : object().getAllInChildren<Graphic>()) part->setEnabled(true);
  object().setParent(FactoryManager::Instance()->ResourceManager->BubbleUI, Keep::World);
  object().setLocalScale(Vec3(1));
}

void BubbleTalkHandler::SetBubbleText(const std::string& speech, bool isAbbreviation) {
  std::string ended, line;
  for (std::string_view rest = speech; !rest.empty();) {
    const std::string letter = takeLetter(rest);
    const float width = widthOf(line + letter);
    if (isAbbreviation && !ended.empty() && width > widthBeforeDots) {
      line += "...";
      break;
    }
    if (letter != "\n" && (width <= lineWidth || line.empty())) {
      line += letter;
      continue;
    }
    const std::string next = letter == " " || letter == "\n" ? "" : takeLastWord(line) + letter;
    ended += line + '\n';
    line = next;
  }
  bubbleText->setText(ended + line);
}

float BubbleTalkHandler::widthOf(const std::string& line) const {
  bubbleText->setText(line);
  return bubbleText->preferredWidth();
}
