// Usage statistics. So far only the lobby's reports.
#pragma once

#include <string>

#include "core/singleton.h"

class FirebaseAnalytics : public engine::Component {
  COMPONENT(FirebaseAnalytics, engine::Component)

  void SendView(const std::string& scene, const std::string& screen);
  void SendWorldChallengePlay(int stage_id, int level);
};

class FirebaseManager : public Singleton<FirebaseManager> {
  COMPONENT(FirebaseManager, Singleton<FirebaseManager>)

  engine::Ref<FirebaseAnalytics> Analytics;

  void Initialize() {}
  void onCreated() override;
};
