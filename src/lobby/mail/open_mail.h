// Shows a mail and its attachments in the operators' message box. The button runs `take`. With `mayLeave`, a press
// beside the box closes it without taking them.
#pragma once

#include "core/ui/popup_message_gm.h"

struct MessageData;

PopupMessageGM::Box openMail(const MessageData& mail, PopupPanel::Action take, bool mayLeave);
