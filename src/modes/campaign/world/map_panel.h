// Base of the panels on top of the world map. They slide in and out, and the back key closes them.
#pragma once

#include "core/base/game_object.h"

class MapPanel : public engine::Component {
  COMPONENT(MapPanel, engine::Component)

  bool isOpen() const;  // false as soon as closing begins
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
