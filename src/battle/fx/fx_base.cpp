/*
 * Registers the component and lets it change its own object by default.
 */
#include "battle/fx/fx_base.h"

#include "engine/scene/scene_object.h"

REGISTER(FxBase)

void FxBase::onCreated() {
  if (!_owner) _owner = object();
}
