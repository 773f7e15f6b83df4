// The games service's achievements. So far none are reported.
#pragma once

#include "core/singleton.h"

class GooglePlayAchievement : public engine::Component {
  COMPONENT(GooglePlayAchievement, engine::Component)

  engine::Sequence coInit() { co_return; }  // unlocks what the player has earned
  void ShowAchievementsUI();
};

class GooglePlayManager : public Singleton<GooglePlayManager> {
  COMPONENT(GooglePlayManager, Singleton<GooglePlayManager>)

  engine::Ref<GooglePlayAchievement> Achievement;

  void Initialize() {}
  void onCreated() override;
};
