// Usage statistics and push messages, which one service offers. Where it is not available, all of this does nothing.
//   FirebaseManager::Instance()->Analytics->SendTutorial(true);
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "core/base/singleton.h"
#include "engine/base/ref.h"
#include "engine/device/services.h"

class HeroData;

// Events wait in a queue and leave one by one: the start of a battle alone has up to fifty.
class FirebaseAnalytics : public engine::Component {
  COMPONENT(FirebaseAnalytics, engine::Component)

  // Their names are those of the events.
  enum class Category {
    World = 0,
    League = 1,
    Summon = 2,
    Defence = 3,
    Tutorial_Start = 4,
    Tutorial_Complate = 5,
    SendView = 6,
    Locale = 7,
    Conquest_Stage = 8,
    Conquest_Summon = 9,
    Conquest_Defence = 10,
  };

  struct AnalyticsInfo {
    Category category;
    std::optional<engine::Analytics::Parameter> parameter;
  };
  static AnalyticsInfo GET_INFO_EVENT(Category category, const std::string& action, const std::string& label);
  static AnalyticsInfo GET_TUTORAL_EVENT(Category category) { return {category, std::nullopt}; }

  void Initialize(bool available);

  void SendEvent(Category category, const std::string& action, const std::string& label);
  void SendView(const std::string& scene, const std::string& screen) { SendEvent(Category::SendView, scene, screen); }
  void SendLocale(const std::string& locale);
  void SendTutorial(bool complete);
  void SendWorldChallengePlay(int stage_id, int level);
  // Who goes into battle, with what. Nothing for an empty place of the line-up.
  void SendBattleEvent(Category category, const engine::SharedRef<HeroData>& hero);

 private:
  void enqueue(AnalyticsInfo event);
  void send();

  bool isInitialized = false;
  std::deque<AnalyticsInfo> EVENT_LIST;
};

// Keeps the name under which messages reach this device, and shows those that arrive while the game runs.
class FirebasePush : public engine::Component {
  COMPONENT(FirebasePush, engine::Component)

  void Initialize(bool available);
  std::string getRegistrationId() const;  // empty until the service has given one

 private:
  void OnTokenReceived(const std::string& token);
  static void OnMessageReceived(const engine::PushMessages::Message& message);

  bool awaitsToken = false;
};

class FirebaseManager : public Singleton<FirebaseManager> {
  COMPONENT(FirebaseManager, Singleton<FirebaseManager>)

  bool IsInitialized = false;
  engine::Ref<FirebaseAnalytics> Analytics;
  engine::Ref<FirebasePush> Push;

  // Nobody waits for it: what is reported meanwhile is dropped.
  void Initialize();

  void onCreated() override;
};
