// Base of the panels on top of the world map. The back key closes them.
#pragma once

#include "core/ui/animated_panel.h"

class MapPanel : public AnimatedPanel {
  COMPONENT(MapPanel, AnimatedPanel)

  void open();
  void Close();
  void CloseImmediately();
  OPERATIONS(Close)

  void onCreated() override;

 private:
  virtual void onClosing() {}
};
