// The circle that turns while replies are late. All requests share one, and it survives scene loads.
#pragma once

#include "core/base/game_object.h"

class PopupMessage;

class HttpWating : public engine::Component {
  COMPONENT(HttpWating, engine::Component)

  static void ADD(const engine::Component& waiting);
  static void REMOVE(const engine::Component& waiting);  // also happens when `waiting` is destroyed
  static void TELL();   // shows a message below the circle: the server can't be reached
  static void Clear();  // removes the circle, even if requests are pending
  static bool IsWaiting() { return bool(instance); }

  void onFrame() override;

  engine::Ref<engine::Image> CircleImage;
  FIELDS(CircleImage)

 private:
  static inline engine::Ref<HttpWating> instance;
  std::vector<GameObject> waitingWWWList;  // the pending requests
  engine::Ref<PopupMessage> told;
};
