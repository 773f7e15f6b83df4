// Turns the pages of the patch screen's book when the player swipes.
#pragma once

#include <optional>

#include "engine/scene/component.h"

class PatchScenePrefab;

class BISwipe : public engine::Component {
  COMPONENT(BISwipe, engine::Component)

  engine::Ref<PatchScenePrefab> patchScenePrefab;
  FIELDS(patchScenePrefab)

  void onFrame() override;

 private:
  std::optional<float> startX;  // where the swipe started, in pixels; nullopt if there is none
  float dragDistance = 0;       // pixels to the right
};
