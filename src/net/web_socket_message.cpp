#include "net/web_socket_message.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/ui/text.h"
#include "net/session_requests.h"

// Why a session has gone, and what follows from it, only a request can tell. All other errors share one box, however
// many come: the newest stands in it.
void WebSocketMessage::Failed(const std::string& err_msg) {
  if (err_msg == HttpAgent::ERROR_NOT_FOUND_SESSION) return SessionCheck::Request();
  static engine::Ref<PopupMessage> told;
  const bool isUnread = told && told->PopupPanelRootAni->currentState() != "off";
  if (isUnread)
    told->Desc->setText(Lang::ERROR_MSG(err_msg));
  else
    told = PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(err_msg));
}
