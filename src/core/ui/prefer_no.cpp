#include "core/ui/prefer_no.h"

#include "core/ui/popup_message.h"
#include "engine/ui/button.h"

engine::Ref<PopupMessage> preferNo(const engine::Ref<PopupMessage>& question) {
  question->YesButton->setStyle("button");
  question->NoButton->setStyle("next");
  return question;
}
