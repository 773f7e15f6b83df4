#include "app/hopeless_server.h"

#include <utility>

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/app/app.h"
#include "engine/opener/opener.h"

REGISTER(HopelessServer)

void HopelessServer::onFrame() {
  if (!engine::opener::hasGivenUp() || std::exchange(isTold_, true)) return;
  PopupMessage::MSG_TOP_PARENT("", Lang::MSG("SERVER_CONTENT_BROKEN"), true, engine::quit);
}
