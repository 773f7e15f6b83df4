#include "net/web_socket_message.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "engine/ui/text.h"
#include "net/session_requests.h"

// If the session is lost, the next request gets the reason and handles it, so one is sent at once. All other errors
// share one message box, which shows the newest.
void WebSocketMessage::Failed(const std::string& err_msg) {
  if (err_msg == HttpAgent::ERROR_NOT_FOUND_SESSION) return SessionCheck::Request();
  static engine::Ref<PopupMessage> told;
  const bool isUnread = told && told->PopupPanelRootAni->currentState() != "off";
  if (isUnread)
    told->Desc->setText(Lang::ERROR_MSG(err_msg));
  else
    told = PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(err_msg));
}
