#include "tour/login_popups.h"

#include "core/ui/popup.h"
#include "engine/app/app.h"
#include "engine/base/log.h"

namespace {

constexpr int mostPopups = 20;
constexpr float untilTheNext = 0.5f;  // seconds

}  // namespace

void closeLoginPopups(engine::App& app) {
  for (int closed = 0; closed < mostPopups; ++closed) {
    app.runFor(untilTheNext);
    if (!PopupManager::Instance()->ClosePopup()) return;
  }
  engine::logError("the popups of the login never end");
}
