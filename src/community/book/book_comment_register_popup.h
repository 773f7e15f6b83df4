// Asks for the text of a review. So far in a plain box, without the best review and the ready-made phrases.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/tables/lang.h"
#include "core/ui/popup_message.h"

class BookCommentRegisterPopup {
 public:
  using Written = std::function<void(const std::string& text)>;

  static void SHOW(int hero_id, Written written) { SHOW(std::vector{hero_id}, std::move(written)); }
  static void SHOW(const std::vector<int>& /*hero_ids*/, Written written) {
    PopupMessage::MSG_INPUT({}, "", Lang::MSG("HERO_WRITE_REVIEW"), "", true, std::move(written));
  }
};
