// A few pictures that a scene supplies to its screens.
#pragma once

#include <vector>

#include "engine/data/pictures.h"
#include "engine/scene/component.h"

class ResourcePrefab : public engine::Component {
  COMPONENT(ResourcePrefab, engine::Component)

  engine::Ref<engine::Sprite> noTendencyImage;
  engine::Ref<engine::Sprite> noHeroImage;
  std::vector<engine::Ref<engine::Sprite>> raceImages;
  std::vector<engine::Ref<engine::Sprite>> raceBackImages;
  FIELDS(noTendencyImage, noHeroImage, raceImages, raceBackImages)
};
