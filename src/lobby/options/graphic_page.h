// How much a battle shows, and how many frames a second there are.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class ImageToggleBtn;

class GraphicPage : public engine::Component {
  COMPONENT(GraphicPage, engine::Component)

  void setFrame();  // the switch has just changed
  OPERATIONS(setFrame)

  std::vector<engine::Ref<engine::Toggle>> qualitys;  // by graphics class
  engine::Ref<ImageToggleBtn> frame;
  engine::Ref<engine::Text> fpsText;
  FIELDS(qualitys, frame, fpsText)

  void onStarted() override;
  void onFrame() override;

 private:
  static void setGraphic(int graphic);
};
