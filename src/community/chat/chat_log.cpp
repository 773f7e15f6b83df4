#include "community/chat/chat_log.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/base/utf16.h"
#include "engine/scene/world.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_input.h"
#include "rules/text_lengths.h"

using namespace engine;

REGISTER(ChatLog)

GameObject ChatLog::addRow(int mostRows) {
  isGoingToEnd = isGoingToEnd || isAtEnd();
  Silence->setActive(false);
  if (shown >= mostRows) return takeOldest();
  const GameObject row = shown < Rows->childCount() ? Rows->child(shown) : copy(Prototype, Rows);
  ++shown;
  row->name = "Line";
  row->setActive(true);
  return row;
}

GameObject ChatLog::takeOldest() {
  const GameObject row = Rows->child(0);
  if (!isGoingToEnd) {
    Rectangle& sheet = *Rows->rectangle();
    sheet.setAnchoredPosition({0, std::max(0.f, sheet.anchoredPosition().y - row->rectangle()->height())});
  }
  row->setSiblingIndex(shown - 1);
  return row;
}

void ChatLog::clear() {
  for (; shown > 0; --shown) Rows->child(shown - 1)->setActive(false);
  Silence->setActive(true);
  showEnd();
}

bool ChatLog::isAtEnd() const {
  const Rectangle& sheet = *Rows->rectangle();
  return sheet.anchoredPosition().y + object().rectangle()->inner().height >= sheet.height() - 1;
}

// Scrolls only once a frame, however many lines were added.
void ChatLog::onFrame() {
  if (std::exchange(isGoingToEnd, false)) object().get<ScrollView>()->setVertical(0);
}

std::optional<std::string> lineToSend(const TextInput& input) {
  if (input.text().empty()) return std::nullopt;
  if (utf16Length(input.text()) <= text_length::longestChatLine) return input.text();
  PopupMessage::MSG_WARNING({}, Lang::MSG("REGISTER_COMMENT_ERROR_MAX"));
  return std::nullopt;
}
