// For a question whose Yes loses something: the bright button, which Enter presses, is No.
//
//   preferNo(PopupMessage::QUESTION({}, "", text, "", true, leave));
#pragma once

#include "engine/base/ref.h"

class PopupMessage;

engine::Ref<PopupMessage> preferNo(const engine::Ref<PopupMessage>& question);
