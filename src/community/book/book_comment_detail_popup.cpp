#include "community/book/book_comment_detail_popup.h"

#include "core/ui/plain_text.h"
#include "core/ui/variable_screen.h"
#include "engine/base/utf16.h"
#include "engine/draw/font.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(BookCommentDetailPopup)

namespace {

constexpr float bubbleWidth = 390, roomAroundText = 55;
constexpr Vec2 fromBoxCorner{-80, 90};
constexpr int linesOfBubble = 8;

}  // namespace

TwoLines lineOverCalculrate(const std::string& msg, float width, float fontSize) {
  std::string lines;
  float filled = 0, word = 0;
  bool isSecondLine = false;
  for (std::string_view rest = msg; !rest.empty();) {
    const std::string_view from = rest;
    const char32_t character = takeCharacter(rest);
    const float advance = characterAdvance(character, fontSize).value_or(fontSize);
    filled += advance;
    word = character == ' ' ? 0 : word + advance;
    if (filled >= width && isSecondLine) return {lines + "...", true};
    lines += plainText(from.substr(0, from.size() - rest.size()));
    if (filled < width) continue;
    isSecondLine = true;
    // Moves a word that runs over to the second line, unless it is half a line long.
    const std::size_t blank = word < width / 2 ? lines.rfind(' ') : lines.npos;
    filled = blank == lines.npos ? 0 : word;
    if (blank == lines.npos)
      lines += '\n';
    else
      lines[blank] = '\n';
  }
  return {lines, false};
}

// Both lines may be slightly longer than the width, so a margin keeps the label from breaking them again.
TwoLines lineOverCalculrate(const std::string& msg, const Text& label) {
  return lineOverCalculrate(msg, label.object().rectangle()->width() - 2 * label.fontSize(), label.fontSize());
}

void BookCommentDetailPopup::SHOW(const Rectangle& box, const std::string& msg) {
  const Ref<BookCommentDetailPopup> bubble =
      findPath("/UI/PopCanvas/BookCommentDetailPopup")->get<BookCommentDetailPopup>();
  bubble->object().get<VariableScreen>()->Show();
  bubble->TalkMsg->setText(plainText(msg, linesOfBubble));
  bubble->showAt(Vec2(box.corners()[2]) + canvasSize() / 2.f);
}

// `corner`: the box's upper right corner, relative to the screen's lower left one.
void BookCommentDetailPopup::showAt(Vec2 corner) const {
  const Vec2 text = TalkMsg->object().rectangle()->size();
  const Vec2 size{bubbleWidth, text.y + roomAroundText};
  ImageRect->setSize(size);
  ImageRect->setAnchoredPosition(
      glm::clamp(corner + fromBoxCorner - Vec2(text.x, size.y / 2), Vec2(0), canvasSize() - size));
}
