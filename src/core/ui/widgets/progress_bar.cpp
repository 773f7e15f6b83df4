#include "core/ui/widgets/progress_bar.h"

#include "engine/ui/image.h"

using namespace engine;

REGISTER(ProgressBar)

void ProgressBar::SetPercentage() {
  _bar->setFill(0);
  start(fillUp());
}

Sequence ProgressBar::fillUp() {
  while (_bar->fill() < 1) {
    co_await seconds(0.05f);
    _bar->setFill(_bar->fill() + 0.02f);
  }
}
