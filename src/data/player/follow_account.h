// Updates a screen after each change of the player's account, as replies can arrive while the screen is open.
//
//   void MissionView::onCreated() { followAccount(*this, &MissionView::showMissions); }
#pragma once

#include "data/player/user_data.h"

// Call this once, in onCreated. `show` is called after the reply was handled completely, so that it sees all changes.
template <class Screen>
void followAccount(Screen& screen, void (Screen::*show)()) {
  UserData::OnUpdateDataEvent.add(engine::Ref<engine::Object>(&screen), [&screen, show](UserData&) {
    if (screen.activeAndEnabled() && !screen.isPending(show)) screen.after(0, show);
  });
}
