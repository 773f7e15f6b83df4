#include "community/support/customer_requests.h"

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"

void CustomerWrite::Succeed() { PopupMessage::MSG({}, "", Lang::MSG("QUESTION_COMPLETE")); }
