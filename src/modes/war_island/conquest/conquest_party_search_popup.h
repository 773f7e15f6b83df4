// The popup that is shown during the search for a party.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/event.h"

class ConquestPartySearchPopup : public engine::Component {
  COMPONENT(ConquestPartySearchPopup, engine::Component)

  static inline engine::Event<> onClickCancel;

  void StartSearch(int avgtime);  // `avgtime`: seconds that players usually wait
  void Close();
  void CanCel();
  OPERATIONS(CanCel)

  engine::Ref<engine::Text> AverageTimeText, SearchTimeText;
  FIELDS(AverageTimeText, SearchTimeText)

  void onEnabled() override { searchTime = 0; }
  void onFrame() override;

 private:
  float searchTime = 0;  // seconds
};
