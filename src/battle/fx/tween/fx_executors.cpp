#include "battle/fx/tween/fx_executors.h"

using namespace engine;

REGISTER(Vask::FxStarter)
REGISTER(Vask::FxExecutor)
REGISTER(Vask::FxQueue)
REGISTER(Vask::FxMultiExecutor)

namespace Vask {

void FxStarter::onStarted() {
  if (_executeAtStart) Execute();
}

void FxStarter::onEnabled() {
  if (_executeAtEnable) Execute();
}

Sequence FxExecutor::CoExecute() {
  if (_fx) co_await _fx->Execute();
}

Sequence FxQueue::CoExecute() {
  for (std::size_t i = 0; i < _fxList.size(); ++i)
    if (_fxList[i]) co_await _fxList[i]->Execute();
}

Sequence FxMultiExecutor::CoExecute() {
  std::vector<SequenceHandle> runs;
  for (const Ref<FxBase>& fx : _fxList)
    if (fx) runs.push_back(fx->Execute());
  for (const SequenceHandle& run : runs) co_await run;
}

}  // namespace Vask
