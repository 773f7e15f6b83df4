// The page of the lobby's board (MainBoard) with the titles of the newest notices. A press opens the notice in the
// mailbox.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class NoticeBoard : public engine::Component {
  COMPONENT(NoticeBoard, engine::Component)

  static constexpr std::size_t NOTICE_MAX = 3;
  static inline engine::Event<const std::string&> OnUpdateTitleEvent;

  void setNoticeData();
  void OnClickNoticeText(int index);
  OPERATIONS(OnClickNoticeText)

  std::vector<engine::Ref<engine::Text>> NoticeTitle;
  engine::Ref<engine::Animator> animator;
  FIELDS(NoticeTitle, animator)

  void onCreated() override;
  void onEnabled() override;

 private:
  std::array<int, NOTICE_MAX> noticeNumber{};
};
