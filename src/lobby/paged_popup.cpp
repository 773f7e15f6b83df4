#include "lobby/paged_popup.h"

#include <utility>

#include "core/ui/popup.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

using namespace engine;

REGISTER(PagedPopup)

void PagedPopup::open() {
  cancel(&PagedPopup::Deactive);
  takeInput(true);
  object().setActive(true);
  animator->play("On");
}

void PagedPopup::Close() {
  takeInput(false);
  animator->play("Off");
  after(animator->clip("EventPopup")->length, &PagedPopup::Deactive);
  if (const Action next = std::exchange(closeAction, {})) next();
}

void PagedPopup::Deactive() { object().setActive(false); }

// While the popup closes, presses and the back key already go to what lies behind it.
void PagedPopup::takeInput(bool takes) {
  object().get<CanvasGroup>()->touch = takes;
  object().get<Popup>()->setEnabled(takes);
}

void PagedPopup::markChosen(const std::vector<Ref<CanvasGroup>>& banners, int chosen) {
  for (int at = 0; const Ref<CanvasGroup>& banner : banners) banner->alpha = at++ == chosen ? 1 : 0.5f;
}
