// Small components of the developer scenes.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"

// Shows the frame rate in the first text at or below its object.
class ShowFps : public engine::Component {
  COMPONENT(ShowFps, engine::Component)

  float frequency = 0.5f;  // seconds of game time between two measurements
  FIELDS(frequency)

  int FramesPerSec() const { return framesPerSec; }
  void onStarted() override;

 private:
  engine::Sequence measure();

  int framesPerSec = 0;
  engine::Ref<engine::Text> fpsText;
};

// Shows dyes on the figure of its object, and keeps a list of them in "maskColor.json".
class ShaderColorSelector : public engine::Component {
  COMPONENT(ShaderColorSelector, engine::Component)

  std::vector<std::string> colors;
  FIELDS(colors)

  void setColor(const std::string& colorStr);  // hexadecimal, without "#"; anything else removes the dye
  // `save` throws if the file can't be written, `load` if it is damaged; a missing file is ignored.
  void save() const;
  void load();
  OPERATIONS(setColor, save, load)

  // `filename` is relative to the content folder.
  static void writeStringToFile(const std::string& str, const std::string& filename);
};

// Hides buttons of a stage's menu that aren't needed in a tool.
class StageMenu4Tool : public engine::Component {
  COMPONENT(StageMenu4Tool, engine::Component)

  GameObject ToolBtn, RestartBtn;
  FIELDS(ToolBtn, RestartBtn)

  void onStarted() override;
};

class ShaderChnage : public engine::Component {
  COMPONENT(ShaderChnage, engine::Component)
};
