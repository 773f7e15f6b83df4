#include "tutorial/text_typer.h"

#include <set>

#include "core/sound/sound_manager.h"
#include "engine/base/utf16.h"
#include "engine/draw/rich_text.h"
#include "engine/ui/text.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(TextTyper)

namespace {

constexpr float usualPause = 0.02f;  // seconds between two letters
constexpr float leastSize = 17;

// Sets the largest font size at which the whole line fits, so that the text doesn't shrink while it is typed.
void fit(Text& text, const std::string& line, float fullSize) {
  const Rect room = text.rectangle().inner();
  text.setText(line);
  text.setFontSize(fullSize);
  while (text.fontSize() > leastSize && text.preferredHeight(room.width) > room.height)
    text.setFontSize(text.fontSize() - 1);
}

// Returns the offsets in the line at which its rows begin, except the first.
std::set<std::size_t> rowStarts(const std::string& line, const Text& text) {
  const Rect room = text.rectangle().inner();
  const TextLayout layout = layOut(line, {.size = text.fontSize()}, {room.width, room.height});
  std::set<std::size_t> starts;
  for (std::size_t i = 1; i < layout.characters.size(); ++i)
    if (layout.characters[i].position.y != layout.characters[i - 1].position.y)
      starts.insert(layout.characters[i].offset);
  return starts;
}

std::string_view firstCharacter(std::string_view text) {
  std::string_view rest = text;
  takeCharacter(rest);
  return text.substr(0, text.size() - rest.size());
}

}  // namespace

void TextTyper::begin() {
  isTyping = true;
  isSetFullText = false;
  tutorial = TutorialManager::Instance();
  tutorial->isTextTyping = true;
}

Sequence TextTyper::play(std::string line, bool isSystemMessage) {
  if (const Ref<SoundManager> sounds = SoundManager::instance())
    sounds->PlayUILoopSound(isSystemMessage ? SoundManager::desc_system_sound : SoundManager::desc_sound);
  if (fullSize == 0) fullSize = textComp->fontSize();
  fit(*textComp, line, fullSize);
  message = convert(line);
  textComp->setText("");
  letterPause = usualPause;
  co_await TypeText();
  stop();
}

void TextTyper::stop() {
  if (!isTyping) return;
  isTyping = false;
  if (tutorial) tutorial->isTextTyping = false;
  if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->PlayUILoopSoundStop();
}

std::vector<TextTyper::CharTag> TextTyper::convert(const std::string& line) const {
  const std::set<std::size_t> starts = rowStarts(line, *textComp);
  std::vector<CharTag> entries;
  std::size_t taken = 0;
  char32_t previous = 0;
  for (const RichCharacter& letter : parseRichText(line)) {
    if (letter.offset > taken) entries.push_back({TYPE::TAG, line.substr(taken, letter.offset - taken)});
    if (starts.contains(letter.offset) && previous != '\n') entries.push_back({TYPE::TEXT, "\n"});
    entries.push_back({TYPE::TEXT, std::string(firstCharacter(std::string_view(line).substr(letter.offset)))});
    taken = letter.offset + entries.back().msg.size();
    previous = letter.character;
  }
  if (taken < line.size()) entries.push_back({TYPE::TAG, line.substr(taken)});
  return entries;
}

Sequence TextTyper::TypeText() {
  co_await nextFrame();
  for (std::size_t typed = 0; typed < message.size(); ++typed) {
    if (isSetFullText || !tutorial->isTextTyping) typed = message.size();
    textComp->setText(GetText(typed));
    co_await seconds(letterPause);
  }
}

// Returns the text up to an index. All tags are included from the start.
std::string TextTyper::GetText(std::size_t index) const {
  std::string shown;
  for (std::size_t i = 0; i < message.size(); ++i)
    if (i <= index || message[i].type == TYPE::TAG) shown += message[i].msg;
  return shown;
}
