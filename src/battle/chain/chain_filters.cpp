#include "battle/chain/chain_filters.h"

#include "engine/scene/clock.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(TwirlEffect)
REGISTER(ChainSkillCameraFilterHandler)

void TwirlEffect::begin(bool isBack) {
  unwinds = isBack;
  elapsed = 0;
  show();
  object().setActive(true);
}

void TwirlEffect::onFrame() {
  elapsed += gameClock().realFrameTime;
  show();
}

void TwirlEffect::show() const {
  const float done = clamp01(elapsed / totalDuration), wound = unwinds ? 1 - done : done;
  object().get<ScreenEffect>()->strength = wound * wound;
}

void ChainSkillCameraFilterHandler::OnFilter() const {
  oilPaint->setEnabled(true);
  bleachBypass->setEnabled(true);
}

void ChainSkillCameraFilterHandler::OffFilter() const {
  for (const Ref<ScreenEffect>& filter : {mangaFlash, mangaFlashColor, mangaFlashWhite, oilPaint, bleachBypass})
    if (filter) filter->setEnabled(false);
}
