// The lobby's board of goals and lessons. So far it shows nothing.
#pragma once

#include "engine/scene/component.h"

class MainBoard : public engine::Component {
  COMPONENT(MainBoard, engine::Component)

  void GoClickSchool(int id);  // opens a lesson
};
