#include "net/customer_requests.h"

#include "core/lang.h"
#include "core/popup_message.h"

void CustomerWrite::Succeed() { PopupMessage::MSG({}, "", Lang::MSG("QUESTION_COMPLETE")); }
