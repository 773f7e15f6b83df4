#include "engine/ui/text_input.h"

#include "engine/app/app.h"
#include "engine/base/utf16.h"
#include "engine/device/input.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"

namespace engine {

REGISTER(TextInput)

namespace {

constexpr float caretWidth = 2;
constexpr double blinkTime = 0.5;

// As many whole characters from its start as find room in so many 16-bit units.
std::string_view fitting(std::string_view text, std::size_t units) {
  std::string_view rest = text;
  while (!rest.empty()) {
    const std::string_view before = rest;
    const std::size_t size = takeCharacter(rest) < 0x10000 ? 1 : 2;
    if (size > units) return text.substr(0, text.size() - before.size());
    units -= size;
  }
  return text;
}

bool continues(char byte) { return (byte & 0xC0) == 0x80; }

std::size_t previous(const std::string& text, std::size_t offset) {
  while (offset > 0 && continues(text[--offset])) {
  }
  return offset;
}

std::size_t next(const std::string& text, std::size_t offset) {
  if (offset < text.size()) ++offset;
  while (offset < text.size() && continues(text[offset])) ++offset;
  return offset;
}

}  // namespace

void TextInput::setText(const std::string& text) {
  if (text_ == text) return;
  text_ = text;
  caret_ = text_.size();
  const Ref<TextInput> self(this);
  callAll(change_, text);
  if (self) changed(text);
}

void TextInput::type(const std::string& text) { edit(caret_, caret_, text); }

void TextInput::edit(std::size_t from, std::size_t to, const std::string& by) {
  const std::string start = text_.substr(0, from), end = text_.substr(std::min(to, text_.size()));
  std::string_view added = by;
  if (limit_ > 0) added = fitting(by, std::size_t(std::max(0, limit_ - int(utf16Length(start + end)))));
  const std::size_t caret = from + added.size();
  setText(start + std::string(added) + end);
  caret_ = std::min(caret, text_.size());
}

void TextInput::onSelected() { caret_ = text_.size(); }

void TextInput::onDeselected() {
  const Ref<TextInput> self(this);
  const std::string text = text_;
  callAll(end_, text);
  if (self) ended(text);
}

void TextInput::onFrame() {
  if (!isFocused()) return;
  if (!isUsable()) return selectControl({});
  if (!input().typed().empty()) type(input().typed());
  if (input().composing().empty()) followKeys();
}

void TextInput::followKeys() {
  const Input& keys = input();
  caret_ = std::min(caret_, text_.size());
  if (keys.pressed(Key::Backspace)) edit(previous(text_, caret_), caret_, "");
  if (keys.pressed(Key::Delete)) edit(caret_, next(text_, caret_), "");
  if (keys.pressed(Key::Left)) caret_ = previous(text_, caret_);
  if (keys.pressed(Key::Right)) caret_ = next(text_, caret_);
  if (keys.pressed(Key::Home)) caret_ = 0;
  if (keys.pressed(Key::End)) caret_ = text_.size();
  if (keys.pressed(Key::Enter) || keys.pressed(Key::Escape)) selectControl({});
}

TextStyle TextInput::letterStyle() const {
  const TextLook& look = theme().text(box() ? box()->textStyle : "body");
  return {.size = look.size, .bold = look.bold, .align = TextAlign::MiddleLeft, .wrap = false, .marked = false};
}

float TextInput::caretX(const TextLayout& layout, std::size_t offset) const {
  for (const PlacedCharacter& character : layout.characters)
    if (character.offset >= offset) return character.position.x;
  return layout.end.x;
}

void TextInput::onPointerClick(const PointerEvent& event) {
  if (!isFocused()) return;
  const Rect area = rectangle().inner();
  const TextLayout& layout = letters_.layout(text_, letterStyle(), area);
  const float x = object().toLocal(Vec3(event.position, 0)).x - area.x + scroll_;
  caret_ = text_.size();
  for (std::size_t i = layout.characters.size(); i-- > 0;) {
    const float right = i + 1 < layout.characters.size() ? layout.characters[i + 1].position.x : layout.end.x;
    if (x < (layout.characters[i].position.x + right) / 2) caret_ = layout.characters[i].offset;
  }
}

void TextInput::draw(Painter& painter) const {
  Control::draw(painter);
  const Rect area = rectangle().inner();
  const Color ink = shown(surroundings().text);
  const std::string composing = isFocused() ? input().composing() : "";
  const std::size_t caret = std::min(caret_, text_.size());
  const std::string whole = text_.substr(0, caret) + composing + text_.substr(caret);
  const bool empty = whole.empty();
  const TextLayout& layout = letters_.layout(empty ? placeholder_ : whole, letterStyle(), area);
  const float start = empty ? 0 : caretX(layout, caret), end = empty ? 0 : caretX(layout, caret + composing.size());
  // What is longer than the field moves along with the caret.
  scroll_ = isFocused() ? std::clamp(scroll_, std::max(0.f, end - area.width), end) : 0;

  const auto scope = painter.scope();
  painter.clip({area.x - caretWidth, area.y, area.width + 2 * caretWidth, area.height});
  painter.place(Placement::at({area.x - scroll_, area.y}));
  painter.text(layout, {0, 0}, {.color = empty ? ink.withAlpha(ink.a * 0.5f) : ink});
  if (!isFocused()) return;
  const float height = letterStyle().size * 1.2f, bottom = (area.height - height) / 2;
  if (end > start) painter.rectangle({start, bottom, end - start, 1}, ink);
  if (std::fmod(gameClock().realTime, 2 * blinkTime) < blinkTime)
    painter.rectangle({end, bottom, caretWidth, height}, ink);
  screen().setCaret(canvasPixel(Vec2(object().toWorld({area.x - scroll_ + end, area.y, 0}))));
}

}  // namespace engine
