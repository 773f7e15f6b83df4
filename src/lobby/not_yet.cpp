#include "lobby/not_yet.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"

void TellNotYetWritten() { PopupMessage::MSG_TOP_PARENT(Lang::MSG("NOTICE"), Lang::MSG("BLANK_PAGE")); }
