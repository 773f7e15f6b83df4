#include "lobby/paged_popup.h"

#include <utility>

#include "core/ui/variable_screen.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

using namespace engine;

REGISTER(PagedPopup)

void PagedPopup::open() { object().get<VariableScreen>()->Show(); }

void PagedPopup::Close() {
  object().get<VariableScreen>()->Done();
  if (const Action next = std::exchange(closeAction, {})) next();
}

void PagedPopup::markChosen(const std::vector<Ref<CanvasGroup>>& banners, int chosen) {
  for (int at = 0; const Ref<CanvasGroup>& banner : banners) banner->alpha = at++ == chosen ? 1 : 0.5f;
}
