// The circle that turns while a reply is late. There is one for all, and it survives scene loads.
#pragma once

#include "core/base/game_object.h"
#include "engine/net/http.h"

class PopupMessage;

class HttpWating : public engine::Component {
  COMPONENT(HttpWating, engine::Component)

  static void ADD(engine::http::Request request);
  static void TELL();   // that the server can't be reached, in a box below the circle that goes with it
  static void Clear();  // takes it away, whatever it waits for
  static bool IsWaiting() { return bool(instance); }

  void onFrame() override;

  engine::Ref<engine::Image> CircleImage;
  FIELDS(CircleImage)

 private:
  static inline engine::Ref<HttpWating> instance;
  std::vector<engine::http::Request> waitingWWWList;
  engine::Ref<PopupMessage> told;
};
