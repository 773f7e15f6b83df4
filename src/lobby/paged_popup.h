// Base of the lobby's popups with several pages and a banner for each, such as offers and events. After a login,
// closing one opens the next.
#pragma once

#include <functional>
#include <vector>

#include "core/base/game_object.h"

class PagedPopup : public engine::Component {
  COMPONENT(PagedPopup, engine::Component)
  using Action = std::function<void()>;

  void Close();
  void Deactive();
  OPERATIONS(Close, Deactive)

  engine::Ref<engine::Animator> animator;
  FIELDS(animator)

 protected:
  void open();  // also cancels a pending closing
  static void markChosen(const std::vector<engine::Ref<engine::CanvasGroup>>& banners, int chosen);

  Action closeAction;  // runs once, when closing begins

 private:
  void takeInput(bool takes);
};
