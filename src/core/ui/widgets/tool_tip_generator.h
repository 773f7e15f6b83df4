// Shows a tooltip for as long as the player holds a finger on its object. The first child marks where it appears.
//
//   { "name": "Skill", "Image": {}, "ToolTipGenerator": { "Tooltip": "Tip", "contentT": "Tip/Words" },
//     "children": [ { "name": "Place", "Rectangle": { "anchor": "top" } }, { "name": "Tip", "active": false, ... } ] }
#pragma once

#include <optional>
#include <string>

#include "core/base/game_object.h"

class ToolTipGenerator : public engine::Component {
  COMPONENT(ToolTipGenerator, engine::Component)

  void SetContent(const std::string& text) { content = text; }  // for the next press; else the text stays as it is
  void FadeIn() { fade(0, 1); }
  void FadeOut() { fade(1, 0); }
  OPERATIONS(FadeIn, FadeOut)

  GameObject Tooltip;
  engine::Ref<engine::Text> contentT;  // null for a tooltip that fills itself
  float _totalTime = 0.2f;             // seconds of a fade
  float touchTime = 0.05f;             // a shorter touch shows nothing
  FIELDS(Tooltip, contentT, _totalTime, touchTime)

  void onStarted() override;
  void onDisabled() override;
  void onPointerDown(const engine::PointerEvent&) override;
  void onPointerUp(const engine::PointerEvent&) override;

 private:
  engine::Sequence hold();
  void fade(float from, float to);
  engine::Sequence glow(float _startAlpha, float _endAlpha);

  std::optional<std::string> content;
  engine::SequenceHandle holding, fading;
};
