#include "engine/ui/toggle.h"

#include "engine/draw/painter.h"
#include "engine/ui/text.h"

namespace engine {

REGISTER(Toggle)
REGISTER(ToggleGroup)

std::vector<Ref<Toggle>> ToggleGroup::members() const {
  std::vector<Ref<Toggle>> all = object().getAllInChildren<Toggle>();
  std::erase_if(
      all, [this](const Ref<Toggle>& toggle) { return toggle->object().getInParents<ToggleGroup>().get() != this; });
  return all;
}

Ref<Toggle> ToggleGroup::chosen() const {
  for (const Ref<Toggle>& toggle : members())
    if (toggle->isOn()) return toggle;
  return {};
}

void Toggle::setOn(bool on) {
  if (on_ == on) return;
  on_ = on;
  showMarks();
  if (const Ref<ToggleGroup> around = object().getInParents<ToggleGroup>(); around && on)
    for (const Ref<Toggle>& other : around->members())
      if (other && other != Ref<Toggle>(this)) other->setOn(false);
  const Ref<Toggle> self(this);  // a listener may destroy the toggle
  callAll(change_, on);
  if (self) changed(on);
}

void Toggle::showMarks() {
  if (const Ref<SceneObject> mark = object().find("On"); mark && mark != Ref<SceneObject>(object()))
    mark->setActive(on_);
  if (const Ref<SceneObject> mark = object().find("Off")) mark->setActive(!on_);
}

void Toggle::onPointerClick(const PointerEvent&) {
  if (!isUsable()) return;
  const Ref<ToggleGroup> around = object().getInParents<ToggleGroup>();
  if (on_ && around && !around->mayBeOff) return;
  setOn(!on_);
}

// The padding is the space for the switch, which is only needed beside a text.
const Sides* Toggle::padding() const {
  return style() != "switch" || object().get<Text>() ? Control::padding() : nullptr;
}

// Draws the switch, which is to the left of its text, or, in other styles, a face like that of a button.
void Toggle::draw(Painter& painter) const {
  if (style() != "switch") return Control::draw(painter);
  constexpr float width = 52, height = 28, rim = 4;
  const Rect area = rectangle().area();
  const Rect track{area.x, area.center().y - height / 2, width, height};
  drawBox(painter, track, *box());
  const float radius = height / 2 - rim;
  painter.disc({on_ ? track.right() - height / 2 : track.x + height / 2, track.center().y}, radius, shown(box()->edge));
}

}  // namespace engine
