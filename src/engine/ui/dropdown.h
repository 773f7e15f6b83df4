// Shows the selected text of several, and opens a list to select another one.
#pragma once

#include "engine/ui/control.h"
#include "engine/ui/lettering.h"

namespace engine {

class Dropdown : public Control {
  COMPONENT(Dropdown, Control)

  Event<int> changed;  // raised whenever the selected index changes, also by code

  int selected() const { return selected_; }
  void setSelected(int index);

  const std::vector<std::string>& options() const { return options_; }
  void setOptions(const std::vector<std::string>& options);
  void addOption(const std::string& text) { options_.push_back(text); }
  void removeOption(int index);
  void clearOptions() { setOptions({}); }
  // Returns the text of an option; empty if the index is out of range.
  std::string option(int index) const;

  void open();
  void close();

  float wantedWidth() const override;
  float wantedHeight(float) const override { return 28; }
  void draw(Painter& painter) const override;
  void onPointerClick(const PointerEvent&) override;
  void onDisabled() override;

  FIELDS((options_, "options"), (selected_, "selected"), (change_, "change"))

 protected:
  std::string usualStyle() const override { return "dropdown"; }

 private:
  TextStyle letterStyle() const;

  std::vector<std::string> options_;
  int selected_ = 0;
  Bindings change_;
  Ref<SceneObject> list_;
  Lettering letters_;
};

}  // namespace engine
