#include "battle/fx/run_dummy.h"

#include "battle/fx/fx_effect.h"
#include "core/assets/object_pool.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(RunDummy)

void RunDummy::Init(const GameObject& node) {
  setEnabled(true);
  tr = node;
  fxe = object().get<FxEffect>();
}

void RunDummy::place() {
  const Vec3 node = tr->position();
  object().setPosition({node.x, fxe && fxe->getYPos ? node.y : 0, node.z});
}

Sequence RunDummy::SetPos(float frequency) {
  for (; tr; co_await seconds(frequency)) place();
}

void RunDummy::onFrame() {
  if (!tr) return ObjectPool::Instance()->doDestroy(object());
  place();
  object().setRotation(fromEuler(0, tr->euler().y, 0));
}
