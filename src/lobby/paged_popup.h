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
  OPERATIONS(Close)

 protected:
  void open();
  static void markChosen(const std::vector<engine::Ref<engine::CanvasGroup>>& banners, int chosen);

  Action closeAction;  // runs once, when closing begins
};
