// The faces of heroes in lists. So far only their pictures.
#pragma once

#include <string>

#include "core/resources.h"
#include "engine/data/pictures.h"

class HeroFace {
 public:
  // By the key that a hero or a skin gives; without one the face of nobody.
  static engine::Ref<engine::Sprite> GET_FACE_SPRITE(const std::string& key) {
    return Resources::Load<engine::Sprite>("face/f_" + (key.empty() ? "0_none" : key));
  }
};
