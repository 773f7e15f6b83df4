// The tooltip of the sync grade: how far the next one is, and how much experience today may still bring.
#pragma once

#include <string>

#include "core/base/game_object.h"

class SyncToolTipManager : public engine::Component {
  COMPONENT(SyncToolTipManager, engine::Component)

  void SetExpText();
  static void SetText(engine::Text& text, const std::string& key, int currentCount, int totalCount);

  engine::Ref<engine::Text> sync, exp, world, challenge, league, summon, defence, mission;
  FIELDS(sync, exp, world, challenge, league, summon, defence, mission)

  void onEnabled() override;
};
