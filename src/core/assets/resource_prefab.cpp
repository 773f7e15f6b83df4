#include <vector>

#include "engine/data/pictures.h"
#include "engine/scene/component.h"

using namespace engine;

// Pictures that the lobby's scene lists. No code reads them.
class ResourcePrefab : public Component {
  COMPONENT(ResourcePrefab, Component)

  Ref<Sprite> noTendencyImage;
  Ref<Sprite> noHeroImage;
  std::vector<Ref<Sprite>> raceImages;
  std::vector<Ref<Sprite>> raceBackImages;
  FIELDS(noTendencyImage, noHeroImage, raceImages, raceBackImages)
};

REGISTER(ResourcePrefab)
