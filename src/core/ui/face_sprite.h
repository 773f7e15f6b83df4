// Returns the face of a hero or monster by the key in its table row or skin; a neutral face if the key is empty.
#pragma once

#include "core/assets/resources.h"
#include "engine/data/pictures.h"

inline engine::Ref<engine::Sprite> faceSprite(const std::string& key) {
  return Resources::Load<engine::Sprite>("face/f_" + (key.empty() ? "0_none" : key));
}
