// Tweens with a single action instead of a gradual change, e.g. for the end of a queue.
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

// Loads a scene directly, without GameMaster and its loading panels.
class FxLoadLevel : public FxBase {
  COMPONENT(FxLoadLevel, FxBase)

  float _delayTime = 5;
  std::string _sceneName;
  FIELDS(_delayTime, _sceneName)

 protected:
  engine::Sequence OnExecute() override;
};

// Placeholder that ends at once, for trying out a queue.
class FxTest : public FxBase {
  COMPONENT(FxTest, FxBase)

 protected:
  engine::Sequence OnExecute() override { return {}; }
};

}  // namespace Vask
