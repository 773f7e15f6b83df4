#include "core/ui/popup_panel.h"

#include <algorithm>
#include <utility>

#include "core/assets/resources.h"
#include "core/base/always_active.h"
#include "core/base/until_restart.h"
#include "core/ui/layer_canvas.h"
#include "core/ui/popup.h"
#include "engine/scene/world.h"
#include "engine/ui/text_input.h"

using namespace engine;

REGISTER(PopupPanel)

namespace {

constexpr const char* topTag = "TopParent";

Ref<TextInput> writtenIn;  // the text field that had the focus before the box opened

// Returns the focus to the text field in use before the box, unless the player has selected another control.
void giveKeyboardBack(const SceneObject& box) {
  const Ref<Control> now = selectedControl();
  const Ref<TextInput> field = std::exchange(writtenIn, {});
  if (field && field->isUsable() && (!now || now->object().isWithin(box))) field->focus();
}

}  // namespace

GameObject PopupPanel::copyOf(const char* name) { return copy(Resources::Load<SceneObject>(name)); }

GameObject PopupPanel::GET_TOP_PARENT() {
  const GameObject top = create(topTag);
  top->tag = topTag;
  top->add<LayerCanvas>()->setLayer(LayerCanvas::top);
  keepAcrossLoads(top);
  UntilRestart::AddSingleton(top);
  return top;
}

void PopupPanel::Place(const GameObject& popup, const GameObject& parent) {
  const GameObject under = parent ? parent : findObject("PopCanvas");
  popup->setParent(under ? under : GET_TOP_PARENT());
}

void PopupPanel::Remove(const GameObject& popup) {
  const GameObject canvas = popup->parent();
  const bool goesToo = canvas && canvas->tag == topTag && canvas->childCount() == 1;
  destroy(goesToo ? canvas : popup);
}

void PopupPanel::Open(const GameObject& parent, bool modal, Action backKey) {
  if (const Ref<TextInput> field = as<TextInput>(selectedControl()); field && field->isUsable()) writtenIn = field;
  selectControl({});
  Place(object(), parent);
  Back->object().setActive(modal);
  object().setActive(true);
  object().add<Popup>()->CloseAction = std::move(backKey);
}

void PopupPanel::onEnabled() {
  isDone = false;
  PopupPanelRootAni->unscaled = true;
  PopupPanelRootAni->play("on");
  Back->fade(backMaxAlpha, _totalTime, TimeKind::Real);
}

bool PopupPanel::Answer() {
  if (std::exchange(isDone, true)) return false;
  AlwaysActive::Run(disappear());
  // Waits until the end of the frame, so that the text field doesn't get the key that has answered the box. If the
  // answer has opened another box, that one returns the focus.
  after(0, [this] {
    const auto isAnswered = [](const Ref<PopupPanel>& box) { return box->isDone; };
    if (std::ranges::all_of(findAll<PopupPanel>(), isAnswered)) giveKeyboardBack(object());
  });
  return true;
}

Sequence PopupPanel::disappear() {
  PopupPanelRootAni->play("off");
  Back->fade(0, _totalTime, TimeKind::Real);
  co_await realSeconds(_totalTime);
  Remove(object());
}
