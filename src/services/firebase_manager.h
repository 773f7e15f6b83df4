// Usage statistics and push messages, which are offered by the same service. Without it these classes do nothing.
//   FirebaseManager::Instance()->Analytics->SendTutorial(true);
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "core/base/singleton.h"
#include "engine/base/ref.h"
#include "engine/device/services.h"

class HeroData;

// Sends usage events. They are queued and sent one by one, as the start of a battle creates up to fifty.
class FirebaseAnalytics : public engine::Component {
  COMPONENT(FirebaseAnalytics, engine::Component)

  // The enumerators are the names of the events.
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
  // Reports a hero that goes into battle, with its equipment and skills. Ignores nullptr.
  void SendBattleEvent(Category category, const engine::SharedRef<HeroData>& hero);

 private:
  void enqueue(AnalyticsInfo event);
  void send();

  bool isInitialized = false;
  std::deque<AnalyticsInfo> EVENT_LIST;
};

// Stores the device's id for push messages, and shows messages that arrive while the game runs.
class FirebasePush : public engine::Component {
  COMPONENT(FirebasePush, engine::Component)

  void Initialize(bool available);
  std::string getRegistrationId() const;  // empty until the service has sent it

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

  // Starts the service in the background. Events before it is ready are dropped.
  void Initialize();

  void onCreated() override;
};
