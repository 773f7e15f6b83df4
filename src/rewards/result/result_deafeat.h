// The two buttons of a plain defeat panel in a world stage, for a layout that does without the result screen. None
// does: a defeat is shown by ResultUIManager.
#pragma once

#include "engine/scene/component.h"

class ResultDeafeat : public engine::Component {
  COMPONENT(ResultDeafeat, engine::Component)

  void Quit();
  void Retry();  // without a question
  OPERATIONS(Quit, Retry)
};
