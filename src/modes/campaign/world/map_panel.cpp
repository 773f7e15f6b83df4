#include "modes/campaign/world/map_panel.h"

#include "core/ui/popup.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

using namespace engine;

REGISTER(MapPanel)

namespace {

constexpr float closingTime = 0.25f;  // seconds

}  // namespace

void MapPanel::onCreated() {
  object().add<Popup>()->CloseAction = [this] { Close(); };
}

void MapPanel::open() {
  const bool wasOpen = isOpen();
  cancel(&MapPanel::deactive);
  object().setActive(true);
  object().get<CanvasGroup>()->touch = true;
  if (!wasOpen) object().get<Animator>()->play("on");
}

bool MapPanel::isOpen() const { return object().active() && !isPending(&MapPanel::deactive); }

void MapPanel::Close() {
  if (!isOpen()) return;
  onClosing();
  object().get<CanvasGroup>()->touch = false;
  object().get<Animator>()->play("off");
  after(closingTime, &MapPanel::deactive);
}

void MapPanel::CloseImmediately() {
  onClosing();
  deactive();
}

void MapPanel::deactive() { object().setActive(false); }
