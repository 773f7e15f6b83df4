// Tweens that change nothing by degrees: in a queue they are what happens after the others.
#pragma once

#include <string>

#include "core/ui/tween/fx_base.h"

namespace Vask {

// Hides its own object.
class FxDeactive : public FxBase {
  COMPONENT(FxDeactive, FxBase)

  float _delay = 0;  // seconds of game time
  FIELDS(_delay)

 protected:
  engine::Sequence OnExecute() override;
};

// Loads a scene, past the scene master and its loading panels.
class FxLoadLevel : public FxBase {
  COMPONENT(FxLoadLevel, FxBase)

  float _delayTime = 5;
  std::string _sceneName;
  FIELDS(_delayTime, _sceneName)

 protected:
  engine::Sequence OnExecute() override;
};

// Ends at once: holds a place while a queue is tried out.
class FxTest : public FxBase {
  COMPONENT(FxTest, FxBase)

 protected:
  engine::Sequence OnExecute() override { return {}; }
};

}  // namespace Vask
