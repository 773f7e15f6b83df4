#include "battle/fx/tween/fx_controls.h"

#include "engine/scene/world.h"

using namespace engine;

REGISTER(Vask::FxDeactive)
REGISTER(Vask::FxLoadLevel)
REGISTER(Vask::FxTest)

Sequence Vask::FxDeactive::OnExecute() {
  co_await seconds(_delay);
  object().setActive(false);
}

Sequence Vask::FxLoadLevel::OnExecute() {
  co_await seconds(_delayTime);
  co_await loadSceneAsync(_sceneName);
}
