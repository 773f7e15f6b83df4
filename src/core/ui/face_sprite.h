// The face of a hero or a monster, by the key that its row or its skin gives. Without one it is nobody's.
#pragma once

#include "core/assets/resources.h"
#include "engine/data/pictures.h"

inline engine::Ref<engine::Sprite> faceSprite(const std::string& key) {
  return Resources::Load<engine::Sprite>("face/f_" + (key.empty() ? "0_none" : key));
}
