// Shared by the pages of the options.
#pragma once

#include <vector>

#include "engine/ui/toggle.h"

// Calls `choose` with the index of each toggle that is switched on, by the player or by code.
template <class Choose>
void onChoice(const std::vector<engine::Ref<engine::Toggle>>& toggles, engine::Component* owner, Choose choose) {
  for (int i = 0; i < int(toggles.size()); ++i)
    toggles[std::size_t(i)]->changed.add(owner, [choose, i](bool on) {
      if (on) choose(i);
    });
}
