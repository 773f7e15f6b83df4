// A mail in the operators' box, with what is attached to it. Its button takes that; a touch beside the box may leave
// it.
#pragma once

#include "core/ui/popup_message_gm.h"

struct MessageData;

PopupMessageGM::Box openMail(const MessageData& mail, PopupPanel::Action take, bool mayLeave);
