// What a monster says now and then while it fights. So far it keeps silent.
#pragma once

#include "core/tables/table.h"
#include "engine/scene/component.h"

class DialogScript;

class MobDialog : public engine::Component {
  COMPONENT(MobDialog, engine::Component)

  void SetData(const TableRow<DialogScript>&) {}
  void StartMobDialog() {}
};
