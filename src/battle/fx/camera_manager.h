// The camera of a battle. So far it only tells where things of the world lie on the interface.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class CameraManager : public engine::Component {
  COMPONENT(CameraManager, engine::Component)

  engine::Vec3 getUICameraPos(engine::Vec3 world) const;
};
