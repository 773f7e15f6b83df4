#include "modes/campaign/world/map_panel.h"

#include "core/ui/popup.h"
#include "engine/scene/scene_object.h"

REGISTER(MapPanel)

void MapPanel::onCreated() {
  object().add<Popup>()->CloseAction = [this] { Close(); };
}

void MapPanel::open() {
  if (!isOpen()) AnimatedPanel::open();
}

void MapPanel::Close() {
  if (!isOpen()) return;
  onClosing();
  close();
}

void MapPanel::CloseImmediately() {
  onClosing();
  closeAtOnce();
}
