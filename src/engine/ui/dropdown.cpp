#include "engine/ui/dropdown.h"

#include "engine/draw/painter.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

namespace engine {

REGISTER(Dropdown)

namespace {

constexpr float arrowWidth = 12, arrowHeight = 7;
constexpr float gap = 4;        // units between the control and its list
constexpr float longest = 320;  // units; longer lists scroll

}  // namespace

void Dropdown::setSelected(int index) {
  index = std::clamp(index, 0, std::max(0, int(options_.size()) - 1));
  if (selected_ == index) return;
  selected_ = index;
  const Ref<Dropdown> self(this);
  callAll(change_, index);
  if (self) changed(index);
}

void Dropdown::setOptions(const std::vector<std::string>& options) {
  options_ = options;
  contentChanged();
  setSelected(selected_);
}

void Dropdown::removeOption(int index) {
  if (index < 0 || index >= int(options_.size())) return;
  options_.erase(options_.begin() + index);
  setSelected(selected_);
}

std::string Dropdown::option(int index) const {
  return index >= 0 && index < int(options_.size()) ? options_[std::size_t(index)] : "";
}

void Dropdown::onPointerClick(const PointerEvent&) {
  if (isUsable()) open();
}

void Dropdown::onDisabled() {
  Control::onDisabled();
  close();
}

void Dropdown::close() { destroy(std::exchange(list_, {})); }

// Opens the list above everything else on the canvas. It is on a transparent button that fills the canvas, so that a
// press beside the list closes it.
void Dropdown::open() {
  close();
  Rectangle* top = &rectangle();
  while (top->above()) top = top->above();
  list_ = create("Options", top->object());
  list_->add<Button>()->setStyle("none");
  list_->get<Button>()->clicked.add(this, &Dropdown::close);
  list_->rectangle()->setAnchor(Anchor{{0, 0}, {1, 1}});

  const Ref<SceneObject> panel = create("Panel", list_);
  panel->add<Panel>()->setStyle("options");
  panel->add<ScrollView>();
  const Ref<SceneObject> column = create("Column", panel);
  column->add<Column>()->setSpacing(0);
  for (int i = 0; i < int(options_.size()); ++i) {
    const Ref<SceneObject> entry = create(option(i), column);
    entry->add<Button>()->setStyle(i == selected_ ? "optionOn" : "option");
    entry->add<Text>()->setText(option(i));
    entry->get<Button>()->clicked.add(this, [this, i] {
      close();
      setSelected(i);
    });
  }

  // Place the list below the control, or above it if it doesn't fit below and there is more space above.
  const Rect around = rectangle().area();
  const Vec2 below(list_->toLocal(object().toWorld({around.x, around.y - gap, 0})));
  const Vec2 above(list_->toLocal(object().toWorld({around.x, around.top() + gap, 0})));
  const float roomBelow = below.y + canvasSize().y / 2, roomAbove = canvasSize().y / 2 - above.y;
  const float height = std::min(longest, panel->rectangle()->wantedHeight(around.width));
  const bool down = roomBelow >= height || roomBelow >= roomAbove;
  Rectangle& place = *panel->rectangle();
  place.setAnchor(Anchor());
  place.setPivot({0, down ? 1 : 0});
  place.setSize({around.width, std::min(height, down ? roomBelow : roomAbove)});
  place.setAnchoredPosition(down ? below : above);
}

TextStyle Dropdown::letterStyle() const {
  const TextLook& look = theme().text(surroundings().textStyle);
  return {.size = look.size, .bold = look.bold, .align = TextAlign::MiddleLeft, .leastSize = theme().leastText};
}

float Dropdown::wantedWidth() const {
  float widest = 0;
  for (const std::string& text : options_) widest = std::max(widest, preferredSize(text, letterStyle()).x);
  return widest + 2 * arrowWidth;
}

void Dropdown::draw(Painter& painter) const {
  Control::draw(painter);
  const Rect area = rectangle().inner();
  const Color ink = shown(surroundings().text);
  const Rect place{area.x, area.y, area.width - 2 * arrowWidth, area.height};
  painter.text(letters_.layout(option(selected_), letterStyle(), place), {area.x, area.y}, {.color = ink});
  const Vec2 tip(area.right() - arrowWidth / 2, area.center().y - arrowHeight / 2);
  painter.line(tip + Vec2(-arrowWidth / 2, arrowHeight), tip, 3, ink);
  painter.line(tip + Vec2(arrowWidth / 2, arrowHeight), tip, 3, ink);
}

}  // namespace engine
