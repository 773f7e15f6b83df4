// A line of text that the player writes.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/lettering.h"

namespace engine {

class TextInput : public Control {
  COMPONENT(TextInput, Control)

  Event<const std::string&> changed;  // by every change, whoever makes it
  Event<const std::string&> ended;    // when the player is done with it

  const std::string& text() const { return text_; }
  void setText(const std::string& text);
  const std::string& placeholder() const { return placeholder_; }
  void setPlaceholder(const std::string& text) { placeholder_ = text; }

  bool isFocused() const { return selectedControl() == Ref<Control>(const_cast<TextInput*>(this)); }
  void focus() { selectControl(this); }
  // As if the player had written it where the caret stands.
  void type(const std::string& text);

  float wantedWidth() const override { return 240; }
  float leastWidth() const override { return 80; }
  void draw(Painter& painter) const override;
  void onPointerClick(const PointerEvent& event) override;
  void onSelected() override;
  void onDeselected() override;
  void onFrame() override;

  FIELDS((text_, "text"), (placeholder_, "placeholder"), (limit_, "limit"), (change_, "change"), (end_, "end"))

 protected:
  std::string usualStyle() const override { return "input"; }

 private:
  void edit(std::size_t from, std::size_t to, const std::string& by);
  void followKeys();
  TextStyle letterStyle() const;
  float caretX(const TextLayout& layout, std::size_t offset) const;

  std::string text_, placeholder_;
  int limit_ = 0;  // in 16-bit units; 0: none
  Bindings change_, end_;

  std::size_t caret_ = 0;  // in bytes
  mutable float scroll_ = 0;
  Lettering letters_;
};

}  // namespace engine
