// Text field with one line, or with several that wrap and scroll. Tab selects the next visible field.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/lettering.h"

namespace engine {

class TextInput : public Control {
  COMPONENT(TextInput, Control)

  Event<const std::string&> changed;  // raised by every change, also those made by code
  Event<const std::string&> ended;    // raised when the field loses the focus
  // Raised by Enter, after `ended`; the field keeps the focus. In a field with several lines, Enter starts a new line,
  // and Control with Enter confirms.
  Event<const std::string&> confirmed;

  const std::string& text() const { return text_; }
  void setText(const std::string& text);
  void setPlaceholder(const std::string& text) { placeholder_ = text; }
  void setLimit(std::size_t most) { limit_ = int(most); }

  bool isFocused() const { return selectedControl() == Ref<Control>(const_cast<TextInput*>(this)); }
  void focus() { selectControl(this); }
  // Inserts text at the caret, replacing the selection, as if the player had typed it.
  void type(const std::string& text);

  float wantedWidth() const override { return 240; }
  float wantedHeight(float) const override;
  float leastWidth() const override { return 80; }
  void draw(Painter& painter) const override;
  // A press moves the caret, a drag selects, and a double click selects the word.
  void onPointerDown(const PointerEvent& event) override;
  void onDrag(const PointerEvent& event) override;
  // Handled here, so that the objects around the field don't get the click.
  void onPointerClick(const PointerEvent&) override {}
  void onSelected() override;
  void onDeselected() override;
  void onEnabled() override { wantsFocus_ = takesFocus_; }
  void onFrame() override;

  FIELDS((text_, "text"), (placeholder_, "placeholder"), (limit_, "limit"), (change_, "change"), (end_, "end"),
         (confirm_, "confirm"), (lines_, "lines"), (takesFocus_, "focus"))

 protected:
  std::string usualStyle() const override { return "input"; }

 private:
  std::size_t selectionStart() const { return std::min({anchor_, caret_, text_.size()}); }
  std::size_t selectionEnd() const { return std::min(std::max(anchor_, caret_), text_.size()); }
  void edit(std::size_t from, std::size_t to, const std::string& by);
  void eraseToward(std::size_t offset);
  void moveCaret(std::size_t to);
  void selectWord();
  void writeComposing();
  std::size_t offsetUnder(const PointerEvent& event) const;
  bool isInSight() const;
  void leaveFor(int step);
  void followArrows();
  void followShortcuts();
  void confirm();
  TextStyle letterStyle() const;
  const TextLayout& layoutOf(const std::string& text) const;
  void keepInSight(Vec2 caret) const;

  std::string text_, placeholder_;
  int limit_ = 0;            // UTF-16 code units; 0: unlimited
  int lines_ = 1;            // number of visible lines
  bool takesFocus_ = false;  // takes the focus when it appears; for only one field of a screen
  Bindings change_, end_, confirm_;

  bool wantsFocus_ = false;
  std::size_t caret_ = 0, anchor_ = 0;  // offsets in bytes; the text between them is selected
  double pressedTime_ = -1;             // real time of the last press
  // Real time when the Tab key selected the field, which ignores the other keys of that frame.
  double reachedTime_ = -1;
  mutable Vec2 scroll_{0};
  Lettering letters_;
};

}  // namespace engine
