// Shows a tooltip while the player presses the object. The object's first child marks the tooltip's position.
//
//   { "name": "Skill", "Image": {}, "ToolTipGenerator": { "Tooltip": "Tip", "contentT": "Tip/Words" },
//     "children": [ { "name": "Place", "Rectangle": { "anchor": "top" } }, { "name": "Tip", "active": false, ... } ] }
#pragma once

#include <optional>
#include <string>

#include "core/base/game_object.h"

class ToolTipGenerator : public engine::Component {
  COMPONENT(ToolTipGenerator, engine::Component)

  // Sets the text from the next press on. By default the text isn't changed.
  void SetContent(const std::string& text) { content = text; }
  void FadeIn() { fade(1); }
  void FadeOut() { fade(0); }
  OPERATIONS(FadeIn, FadeOut)

  GameObject Tooltip;
  engine::Ref<engine::Text> contentT;  // nullptr if the tooltip sets its own text
  float _totalTime = 0.2f;             // duration of a fade, in seconds
  float touchTime = 0.05f;             // seconds; shorter touches show nothing
  FIELDS(Tooltip, contentT, _totalTime, touchTime)

  void onStarted() override;
  void onDisabled() override;
  void onPointerDown(const engine::PointerEvent&) override;
  void onPointerUp(const engine::PointerEvent&) override;

 private:
  engine::Sequence hold();
  void hide();
  void fade(float to);
  engine::Sequence glow(float to);

  std::optional<std::string> content;
  engine::SequenceHandle holding, fading;
};
