#include "app/start/game_loading_ui.h"

#include "core/base/engine_extensions.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(GameLoadingUI)

void GameLoadingUI::SetAllProgress(int cur, int max, bool isPatch) {
  loadingText->setText(format(Lang::MSG(isPatch ? "PATCH_UPDATE_FILE_DOWNLOAD" : "PATCH_INTEGRITY_CHECK"), cur, max));
  const float done = max > 0 ? float(cur) / float(max) : 1;
  loadingAllImg->rectangle().setSize({done * maxWidth, maxHeightAll});
}

void GameLoadingUI::SetProgress(float amount) { loadingOneImg->rectangle().setSize({amount * maxWidth, maxHeight}); }

void GameLoadingUI::SetProgressText(float amount) {
  loadingAllAmountT->setText(written(std::max(0.f, amount) * 100, "#,##0.0") + "%");
}

void GameLoadingUI::SetMsgPatchStart() {
  loadingText->setText(Lang::MSG("PATCH_UPDATE_END_GAME_START"));
  EngineExtensions::playFadeInOut(loadingText, 2);
}
