// Runs a battle once its units are placed. So far a battle is a walk through its scene: nobody is there to fight.
#pragma once

#include "engine/scene/component.h"

class StagePlayController : public engine::Component {
  COMPONENT(StagePlayController, engine::Component)

  bool isStart = false;
  bool isOver = false;
  bool isPlay = false;   // the battle goes on
  bool isEvent = false;  // a story is being told

  virtual void StartBattleScene() { isStart = true; }
};
