#include "engine/ui/text_input.h"

#include "engine/app/app.h"
#include "engine/base/utf16.h"
#include "engine/device/input.h"
#include "engine/draw/caret.h"
#include "engine/draw/font.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/painting.h"

namespace engine {

REGISTER(TextInput)

namespace {

constexpr float caretWidth = 2;
// Height of the caret above and below the baseline, in font sizes.
constexpr float caretRise = 0.95f, caretDrop = 0.25f;
constexpr double blinkTime = 0.5;
constexpr double doubleClickTime = 0.4;  // maximum, in seconds

// Returns the start of the text that fits into so many UTF-16 code units, in whole characters.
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

// Removes control characters and others that can't be drawn, as pasted text can contain anything.
std::string writable(const std::string& text, bool severalLines) {
  std::string kept;
  for (const char c : text) {
    if (c == '\n' || c == '\t')
      kept += c == '\n' && severalLines ? c : ' ';
    else if (static_cast<unsigned char>(c) >= ' ')
      kept += c;
  }
  return drawable(kept);
}

std::string endComposing() {
  if (input().composing().empty()) return "";
  screen().endComposing();
  return input().takeComposing();
}

Rect withCaretHeight(Vec2 start, float width, float fontSize) {
  return {start.x, start.y - caretDrop * fontSize, width, (caretRise + caretDrop) * fontSize};
}

}  // namespace

void TextInput::setText(const std::string& text) {
  if (text_ == text) return;
  text_ = text;
  caret_ = anchor_ = text_.size();
  const Ref<TextInput> self(this);
  callAll(change_, text);
  if (self) changed(text);
}

void TextInput::type(const std::string& text) { edit(selectionStart(), selectionEnd(), writable(text, lines_ > 1)); }

void TextInput::edit(std::size_t from, std::size_t to, const std::string& by) {
  const std::string start = text_.substr(0, from), end = text_.substr(std::min(to, text_.size()));
  std::string_view added = by;
  if (limit_ > 0) added = fitting(by, std::size_t(std::max(0, limit_ - int(utf16Length(start + end)))));
  const std::size_t caret = from + added.size();
  setText(start + std::string(added) + end);
  caret_ = anchor_ = std::min(caret, text_.size());
}

// Deletes the selection; if there is none, the text between the caret and `offset`.
void TextInput::eraseToward(std::size_t offset) {
  if (anchor_ == caret_) anchor_ = offset;
  edit(selectionStart(), selectionEnd(), "");
}

void TextInput::moveCaret(std::size_t to) {
  caret_ = to;
  if (!input().held(Key::Shift)) anchor_ = to;
}

void TextInput::onSelected() {
  endComposing();  // discards the unfinished input of a field that no longer exists
  caret_ = anchor_ = text_.size();
}

void TextInput::onDeselected() {
  writeComposing();
  const Ref<TextInput> self(this);
  const std::string text = text_;
  callAll(end_, text);
  if (self) ended(text);
}

// Accepts unfinished input of an input method as it is.
void TextInput::writeComposing() {
  if (const std::string text = endComposing(); !text.empty()) type(text);
}

void TextInput::confirm() {
  const Ref<TextInput> self(this);
  const std::string text = text_;
  selectControl({});
  if (self && isUsable() && isInSight() && !selectedControl()) focus();
  if (self) callAll(confirm_, text);
  if (self) confirmed(text);
}

void TextInput::onFrame() {
  // Keys pressed in this frame are ignored, as they were meant for whatever made the field appear.
  if (std::exchange(wantsFocus_, false) && isUsable()) return focus();
  if (!isFocused() || reachedTime_ == gameClock().realTime) return;
  if (!isUsable()) return selectControl({});
  const Input& keys = input();
  if (!keys.typed().empty()) type(keys.typed());
  if (!keys.composing().empty()) return;
  if (keys.pressed(Key::Backspace)) eraseToward(previous(text_, caret_));
  if (keys.pressed(Key::Delete)) eraseToward(next(text_, caret_));
  followArrows();
  // Some keyboard layouts type letters while Control is held.
  if (keys.held(Key::Control) && keys.typed().empty()) followShortcuts();
  // Delayed, so that other handlers of the key still see the field selected in this frame and don't close the screen.
  if (keys.released(Key::Escape))
    after(0, [this] {
      if (isFocused()) selectControl({});
    });
  if (keys.pressed(Key::Tab)) return leaveFor(keys.held(Key::Shift) ? -1 : 1);
  if (!keys.pressed(Key::Enter)) return;
  if (lines_ > 1 && !keys.held(Key::Control)) return type("\n");
  confirm();
}

bool TextInput::isInSight() const {
  const Ref<SceneObject> there = elementAt(boundsOf(object(), rectangle().area()).center());
  return there && there->isWithin(object());
}

void TextInput::leaveFor(int step) {
  const SceneObject* top = &object();
  while (top->parent()) top = top->parent().get();
  std::vector<Ref<TextInput>> fields = top->getAllInChildren<TextInput>(SceneObject::Search::ActiveOnly);
  std::erase_if(fields, [this](const Ref<TextInput>& field) {
    return field.get() != this && !(field->isUsable() && field->isInSight());
  });
  const int own = int(std::ranges::find(fields, this, &Ref<TextInput>::get) - fields.begin());
  const int count = int(fields.size());
  TextInput& reached = *fields[std::size_t((own + step + count) % count)];
  reached.reachedTime_ = gameClock().realTime;
  reached.focus();
}

void TextInput::followArrows() {
  const Input& keys = input();
  const bool leavesSelection = anchor_ != caret_ && !keys.held(Key::Shift);
  if (keys.pressed(Key::Left)) moveCaret(leavesSelection ? selectionStart() : previous(text_, caret_));
  if (keys.pressed(Key::Right)) moveCaret(leavesSelection ? selectionEnd() : next(text_, caret_));
  constexpr float far = 1e6f;
  const float line = letterStyle().size * lineHeight;
  const std::pair<Key, Vec2> steps[] = {
      {Key::Home, {-far, 0}}, {Key::End, {far, 0}}, {Key::Up, {0, line}}, {Key::Down, {0, -line}}};
  for (const auto& [key, step] : steps) {
    if (!keys.pressed(key)) continue;
    const TextLayout& layout = layoutOf(text_);
    moveCaret(offsetAt(layout, text_, caretAt(layout, caret_) + step));
  }
}

void TextInput::followShortcuts() {
  const Input& keys = input();
  if (keys.pressed(Key('a'))) {
    anchor_ = 0;
    caret_ = text_.size();
  }
  if (keys.pressed(Key('v'))) type(screen().clipboard());
  const bool cuts = keys.pressed(Key('x'));
  if (anchor_ == caret_ || (!cuts && !keys.pressed(Key('c')))) return;
  screen().setClipboard(text_.substr(selectionStart(), selectionEnd() - selectionStart()));
  if (cuts) type("");
}

TextStyle TextInput::letterStyle() const {
  const TextLook& look = theme().text(box() ? box()->textStyle : "body");
  return {.size = look.size,
          .bold = look.bold,
          .align = lines_ > 1 ? TextAlign::UpperLeft : TextAlign::MiddleLeft,
          .wrap = lines_ > 1,
          .marked = false};
}

const TextLayout& TextInput::layoutOf(const std::string& text) const {
  return letters_.layout(text, letterStyle(), rectangle().inner());
}

float TextInput::wantedHeight(float) const { return lines_ > 1 ? float(lines_) * letterStyle().size * lineHeight : 0; }

std::size_t TextInput::offsetUnder(const PointerEvent& event) const {
  const Rect area = rectangle().inner();
  const Vec2 point = Vec2(object().toLocal(Vec3(event.position, 0))) - Vec2(area.x, area.y) + scroll_;
  return offsetAt(layoutOf(text_), text_, point);
}

void TextInput::onPointerDown(const PointerEvent& event) {
  Control::onPointerDown(event);
  if (!isFocused()) return;
  writeComposing();
  const double now = gameClock().realTime, before = std::exchange(pressedTime_, now);
  const std::size_t caret = offsetUnder(event);
  if (before >= 0 && now - before < doubleClickTime && caret == caret_) return selectWord();
  moveCaret(caret);
}

void TextInput::onDrag(const PointerEvent& event) {
  if (isFocused()) caret_ = offsetUnder(event);
}

void TextInput::selectWord() {
  constexpr const char* gaps = " \n";
  // `npos + 1` is 0: if there is no gap, the selection begins at the start.
  anchor_ = caret_ == 0 ? 0 : text_.find_last_of(gaps, caret_ - 1) + 1;
  caret_ = std::min(text_.find_first_of(gaps, caret_), text_.size());
}

// Scrolls text that is larger than the field so that the caret is visible.
void TextInput::keepInSight(Vec2 caret) const {
  const Rect area = rectangle().inner();
  if (lines_ <= 1) {
    scroll_.x = std::clamp(scroll_.x, std::max(0.f, caret.x - std::max(area.width, 0.f)), std::max(0.f, caret.x));
    return;
  }
  const float size = letterStyle().size, top = caret.y + size * baseline;
  scroll_.y = std::min(std::max(scroll_.y, top - area.height), std::min(0.f, top - size * lineHeight));
}

void TextInput::draw(Painter& painter) const {
  Control::draw(painter);
  const Rect area = rectangle().inner();
  const Color ink = shown(surroundings().text);
  const std::string composing = isFocused() ? input().composing() : "";
  const std::string whole = text_.substr(0, caret_) + composing + text_.substr(caret_);
  const TextLayout& layout = layoutOf(whole.empty() ? placeholder_ : whole);
  const Vec2 caret = caretAt(layout, caret_ + composing.size());
  if (isFocused())
    keepInSight(caret);
  else
    scroll_ = Vec2(0);

  const auto scope = painter.scope();
  painter.clip({area.x - caretWidth, area.y, area.width + 2 * caretWidth, area.height});
  painter.place(Placement::at(Vec2(area.x, area.y) - scroll_));
  painter.text(layout, {0, 0}, {.color = whole.empty() ? ink.withAlpha(ink.a * 0.5f) : ink});
  if (!isFocused()) return;
  for (const LineRange& part : lineRangesOf(layout, selectionStart(), selectionEnd()))
    painter.rectangle(withCaretHeight(part.start, part.width, layout.fontSize), ink.withAlpha(ink.a * 0.3f));
  for (const LineRange& part : lineRangesOf(layout, caret_, caret_ + composing.size()))
    painter.rectangle({part.start.x, part.start.y - caretDrop * layout.fontSize, part.width, 1}, ink);
  if (std::fmod(gameClock().realTime, 2 * blinkTime) < blinkTime)
    painter.rectangle(withCaretHeight(caret, caretWidth, layout.fontSize), ink);
  const Vec2 below = Vec2(area.x, area.y) - scroll_ + caret - Vec2(0, caretDrop * layout.fontSize);
  screen().setCaret(canvasPixel(Vec2(object().toWorld(Vec3(below, 0)))));
}

}  // namespace engine
