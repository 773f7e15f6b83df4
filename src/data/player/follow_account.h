// A screen that shows what the player has is filled anew after each change, for a reply may come after the player.
//
//   void GoalsBoard::onCreated() { followAccount(*this, &GoalsBoard::updateGoals); }
#pragma once

#include "data/player/user_data.h"

// Once, in onCreated. A reply tells of the goods first, so the screen waits until it has told all.
template <class Screen>
void followAccount(Screen& screen, void (Screen::*show)()) {
  UserData::OnUpdateDataEvent.add(engine::Ref<engine::Object>(&screen), [&screen, show](UserData&) {
    if (screen.activeAndEnabled() && !screen.isPending(show)) screen.after(0, show);
  });
}
