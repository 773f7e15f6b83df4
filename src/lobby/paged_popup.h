// A popup of the lobby with a banner for each of its pages. The offers and the events are such, and after a login the
// closing of one opens the next.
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
  void open();  // also takes back a closing that is under way
  static void markChosen(const std::vector<engine::Ref<engine::CanvasGroup>>& banners, int chosen);

  Action closeAction;  // runs once, as the closing begins

 private:
  void takeInput(bool takes);
};
