// The events on the lobby's board: their banners take turns, in the order of EventBoard.template, and each opens its
// page.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class EventBoardBanner : public engine::Component {
  COMPONENT(EventBoardBanner, engine::Component)

  bool IsOnEvent() const;
  void OnBanner();
  void OffBanner();  // fades out, then calls Off
  void Off();

  engine::Ref<engine::Animator> animator;
  int kind = 0;  // id of the event
  FIELDS(animator, kind)
};

class EventBoard : public engine::Component {
  COMPONENT(EventBoard, engine::Component)

  void StartBanner();  // starts with the first running event; the board must be active
  void OnClickBanner(int no);
  OPERATIONS(OnClickBanner)

  std::vector<engine::Ref<EventBoardBanner>> eventBoardBanners;
  FIELDS(eventBoardBanners)

  void onEnabled() override { StartBanner(); }

 private:
  engine::Sequence rotate();

  engine::SequenceHandle rotating;
};
