// Components that run tweens: on Execute, at their start, or each time they are enabled.
#pragma once

#include <vector>

#include "core/ui/tween/fx_base.h"

namespace Vask {

class FxStarter : public engine::Component {
  COMPONENT(FxStarter, engine::Component)

  bool _executeAtStart = false, _executeAtEnable = false;  // with both, the first activation makes two runs
  FIELDS(_executeAtStart, _executeAtEnable)

  void Execute() { start(CoExecute()); }
  virtual engine::Sequence CoExecute() = 0;
  OPERATIONS(Execute)

  void onStarted() override;
  void onEnabled() override;
};

class FxExecutor : public FxStarter {
  COMPONENT(FxExecutor, FxStarter)

  engine::Ref<FxBase> _fx;
  FIELDS(_fx)

  engine::Sequence CoExecute() override;
};

// Runs its tweens one after the other.
class FxQueue : public FxStarter {
  COMPONENT(FxQueue, FxStarter)

  std::vector<engine::Ref<FxBase>> _fxList;
  FIELDS(_fxList)

  engine::Sequence CoExecute() override;
};

// Runs its tweens all at once, and ends with the last.
class FxMultiExecutor : public FxStarter {
  COMPONENT(FxMultiExecutor, FxStarter)

  std::vector<engine::Ref<FxBase>> _fxList;
  FIELDS(_fxList)

  engine::Sequence CoExecute() override;
};

}  // namespace Vask
