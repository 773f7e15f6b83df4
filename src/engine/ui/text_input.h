// Text that the player writes: one line, or several that wrap and scroll. Tab leads to the next field in sight.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/lettering.h"

namespace engine {

class TextInput : public Control {
  COMPONENT(TextInput, Control)

  Event<const std::string&> changed;  // by every change, whoever makes it
  Event<const std::string&> ended;    // when the player is done with it
  // By Enter, after `ended`; the keyboard stays here. Where there are several lines Enter begins a new one, and Control
  // with Enter confirms.
  Event<const std::string&> confirmed;

  const std::string& text() const { return text_; }
  void setText(const std::string& text);
  const std::string& placeholder() const { return placeholder_; }
  void setPlaceholder(const std::string& text) { placeholder_ = text; }
  void setLimit(std::size_t most) { limit_ = int(most); }

  bool isFocused() const { return selectedControl() == Ref<Control>(const_cast<TextInput*>(this)); }
  void focus() { selectControl(this); }
  // As if the player had written it where the caret stands, over what is selected.
  void type(const std::string& text);

  float wantedWidth() const override { return 240; }
  float wantedHeight(float) const override;
  float leastWidth() const override { return 80; }
  void draw(Painter& painter) const override;
  // A press moves the caret, a drag selects, and two presses at one place take the word.
  void onPointerDown(const PointerEvent& event) override;
  void onDrag(const PointerEvent& event) override;
  void onPointerClick(const PointerEvent&) override {}  // it is none on what lies round the field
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
  int limit_ = 0;            // in 16-bit units; 0: none
  int lines_ = 1;            // that show at once
  bool takesFocus_ = false;  // whenever it appears: for the one field of a box
  Bindings change_, end_, confirm_;

  bool wantsFocus_ = false;
  std::size_t caret_ = 0, anchor_ = 0;  // in bytes; what lies between them is selected
  double pressedTime_ = -1;             // real time of the last press
  double reachedTime_ = -1;             // by the Tab key: that frame's keys belong to the field before
  mutable Vec2 scroll_{0};
  Lettering letters_;
};

}  // namespace engine
