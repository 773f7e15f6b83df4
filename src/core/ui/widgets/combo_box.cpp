#include "core/ui/widgets/combo_box.h"

#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

GameObject makeButton(const std::string& name, const GameObject& parent, const std::string& style) {
  const GameObject made = create(name, parent);
  made->add<Button>()->setStyle(style);
  made->add<Text>()->setText(name);
  return made;
}

void place(Rectangle& element, Vec2 upperLeft, float width) {
  element.setAnchor(Anchor{{0, 1}, {0, 1}});
  element.setAnchoredPosition(upperLeft);
  element.setWidth(width);
}

}  // namespace

ComboBox::ComboBox(const GameObject& parent, Rect rect, Styles look, GameObject& open)
    : styles(std::move(look)), openInFamily(open), button(makeButton("ComboBox", parent, styles.button)) {
  place(*button->rectangle(), {rect.x, -rect.y}, rect.width);
  button->rectangle()->setHeight(rect.height);
  button->get<Button>()->clicked.add([this] { list ? destroy(list) : openList(); });
  button->setActive(false);
}

ComboBox::~ComboBox() {
  destroy(list);
  destroy(button);
}

// Releasing the pointer anywhere closes the list.
int ComboBox::Show() {
  button->setActive(!_listContent.empty());
  if (wasOpen && input().pointerWentUp()) destroy(list);
  wasOpen = bool(list);
  return _listContent.empty() ? 0 : _selectedItemIndex;
}

void ComboBox::setLabels(std::vector<std::string> labels) {
  destroy(list);
  _listContent = std::move(labels);
  if (select(0)) showSelected();
}

bool ComboBox::select(int index) {
  if (index < 0 || index >= int(_listContent.size())) return false;
  _selectedItemIndex = index;
  return true;
}

void ComboBox::showSelected() { button->get<Text>()->setText(_listContent[std::size_t(_selectedItemIndex)]); }

void ComboBox::openList() {
  destroy(openInFamily);
  openInFamily = list = create("ComboList", button->parent());
  list->add<Panel>()->setStyle(styles.box);
  list->add<Column>()->setSpacing(0);
  const Rectangle& above = *button->rectangle();
  place(*list->rectangle(), above.anchoredPosition() - Vec2(0, above.height()), above.width());
  for (int i = 0; i < int(_listContent.size()); ++i)
    makeButton(_listContent[std::size_t(i)], list, styles.list)->get<Button>()->clicked.add([this, i] { choose(i); });
}

void ComboBox::choose(int index) {
  if (index != _selectedItemIndex && select(index)) showSelected();
  destroy(list);
}
