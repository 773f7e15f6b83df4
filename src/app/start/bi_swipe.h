// A swipe over the book of the patch screen turns its page.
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
  std::optional<float> startX;  // in pixels; none between swipes
  float dragDistance = 0;       // to the right
};
