#include "core/ui/widgets/picker_list.h"

#include "core/ui/memory_pool.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(PickerList)
REGISTER(PickerListConst)

namespace {

constexpr int beyondPool = 5;

// Records whether the pointer is over its row.
struct Icon : Component {
  LOCAL_COMPONENT(Icon, Component)
  bool _isPointerEnter = false;

  void onPointerEnter(const PointerEvent&) override { _isPointerEnter = true; }
  void onPointerExit(const PointerEvent&) override { _isPointerEnter = false; }
  void onDisabled() override { _isPointerEnter = false; }
};

}  // namespace

void PickerList::onCreated() {
  _scrollBar->rectangle().setWidth(_scrollBarWidth);
  _scrollBar->setHandle(1);
  _scrollViewWidth = object().rectangle()->width() - _scrollBarWidth;
  _pool = object().getOrAdd<MemoryPool>();
  _pool->Create(_iconPreb, _iconPoolNum, _scrollView);
}

void PickerList::TestAdd(const std::string& prefix) {
  for (int i = 0; i < _iconPoolNum + beyondPool; ++i) AddIcon(prefix + std::to_string(i));
}

void PickerList::AddIcon(const std::string& text) {
  GameObject row = _pool->NewItem();
  if (!row) row = _pool->AddItem(_iconPreb);
  row->rectangle()->setAnchor(Anchor{{0, 1}, {0, 1}});
  fit(*row, text);
  _icons.push_back(row);
  SetHeight();
}

void PickerList::fit(SceneObject& row, const std::string& text) const {
  const Ref<Text> label = row.child(0)->get<Text>();
  label->setText(text);
  const Vec2 size(rowWidth(), label->preferredHeight(rowWidth()));
  label->rectangle().setSize(size);
  row.rectangle()->setSize(size);
}

void PickerList::SetHeight() {
  float height = 0;
  for (const GameObject& row : _icons) {
    height += float(_yPadding);
    row->rectangle()->setAnchoredPosition({_xPadding, -height});
    height += row->rectangle()->height();
  }
  _scrollView->rectangle()->setSize({_scrollViewWidth, height});
  if (jumpsToEnd() && height > object().rectangle()->height()) object().get<ScrollView>()->setVertical(0);
}

// Removes the touched row. The click at the end of a drag is ignored.
void PickerList::onPointerClick(const PointerEvent&) {
  if (std::exchange(_mouseState, TouchState::none) != TouchState::none) return;
  const auto touched = std::ranges::find_if(_icons, [this](const GameObject& row) { return takesPointer(*row); });
  RemoveIcon(int(touched - _icons.begin()));
}

bool PickerList::takesPointer(const SceneObject& row) const { return row.get<Icon>()->_isPointerEnter; }

void PickerList::RemoveIcon(const GameObject& row) { RemoveIcon(int(std::ranges::find(_icons, row) - _icons.begin())); }

void PickerList::RemoveIcon(int index) {
  if (index < 0 || index >= int(_icons.size())) return;
  release(_icons[std::size_t(index)]);
  _icons.erase(_icons.begin() + index);
  SetHeight();
}

void PickerList::ClearIcons() {
  for (const GameObject& row : std::exchange(_icons, {})) release(row);
  SetHeight();
}

void PickerList::release(const GameObject& row) {
  if (!_pool->RemoveItem(row)) destroy(row);
}

void PickerListConst::fit(SceneObject& row, const std::string&) const {
  row.rectangle()->setSize({rowWidth(), object().rectangle()->height() / float(_iconCountOnePannel)});
}

bool PickerListConst::takesPointer(const SceneObject& row) const {
  return bool(row.getInChildren<Image>(SceneObject::Search::ActiveOnly));
}
