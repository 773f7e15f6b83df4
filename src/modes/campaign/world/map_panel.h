// A panel that lies over the world map. It slides in and out, and the back key closes it.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/event.h"

class MapPanel : public engine::Component {
  COMPONENT(MapPanel, engine::Component)

  bool isOpen() const;  // no longer while it fades away
  void Close();
  void CloseImmediately();
  OPERATIONS(Close)

  void onCreated() override;

 protected:
  void open();
  virtual void onClosing() {}

 private:
  void deactive();
};
