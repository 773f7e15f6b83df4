// Makes "No" the bright button, which Enter presses: for questions where "Yes" loses something.
//
//   preferNo(PopupMessage::QUESTION({}, "", text, "", true, leave));
#pragma once

#include "engine/base/ref.h"

class PopupMessage;

engine::Ref<PopupMessage> preferNo(const engine::Ref<PopupMessage>& question);
