// The card with which players show themselves. So far only its icon.
#pragma once

#include "core/resources.h"
#include "engine/data/pictures.h"

class UserBanner {
 public:
  static engine::Ref<engine::Sprite> GET_ICON_IMAGE(int banner_id) {
    return Resources::Load<engine::Sprite>("banner/b_i_" + std::to_string(banner_id));
  }
};
