#include "services/firebase_manager.h"

#include "core/base/logger.h"
#include "core/base/setting_manager.h"
#include "data/player/hero_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "engine/device/device.h"
#include "engine/scene/world.h"
#include "lobby/alarms/popup_alarm.h"

using namespace engine;

REGISTER(FirebaseAnalytics)
REGISTER(FirebasePush)
REGISTER(FirebaseManager)

namespace {

constexpr float SEND_DELAY = 1.5f;  // seconds between two events

constexpr const char* ACTION_USE_HERO = "use_hero";
constexpr const char* ACTION_USE_ITEM = "use_item";
constexpr const char* ACTION_USE_MOD = "use_mod";
constexpr const char* ACTION_USE_SKILL = "use_skill";
constexpr const char* ACTION_WORLD_CHALLENGE = "challenge_play";

}  // namespace

void FirebaseManager::onCreated() {
  Analytics = object().add<FirebaseAnalytics>();
  Push = object().add<FirebasePush>();
}

void FirebaseManager::Initialize() {
  services().analytics->start(whileAlive([this](bool available, const std::string& status) {
    IsInitialized = available;
    if (!available && services().analytics->isOffered())
      Logger::Debug("Could not resolve all Firebase dependencies: {0}", status);
    Push->Initialize(available);
    Analytics->Initialize(available);
  }));
}

// ---- Statistics

void FirebaseAnalytics::Initialize(bool available) {
  EVENT_LIST.clear();
  isInitialized = available;
}

FirebaseAnalytics::AnalyticsInfo FirebaseAnalytics::GET_INFO_EVENT(Category category, const std::string& action,
                                                                   const std::string& label) {
  return {category, Analytics::Parameter{action, label}};
}

void FirebaseAnalytics::SendEvent(Category category, const std::string& action, const std::string& label) {
  enqueue(GET_INFO_EVENT(category, action, label));
}

void FirebaseAnalytics::SendLocale(const std::string& locale) {
  SendEvent(Category::Locale, locale, device().facts.language);
}

void FirebaseAnalytics::SendTutorial(bool complete) {
  enqueue(GET_TUTORAL_EVENT(complete ? Category::Tutorial_Complate : Category::Tutorial_Start));
}

void FirebaseAnalytics::SendWorldChallengePlay(int stage_id, int level) {
  SendEvent(Category::World, ACTION_WORLD_CHALLENGE, format("{0}_C{1}", stage_id, level));
}

void FirebaseAnalytics::SendBattleEvent(Category category, const SharedRef<HeroData>& hero) {
  if (!isInitialized || !hero) return;
  const std::string& model = hero->UNIT_SCRIPT->prefab;
  SendEvent(category, ACTION_USE_HERO, model);
  if (hero->Item) SendEvent(category, ACTION_USE_ITEM, toText(hero->Item->ID));
  for (const int mod : hero->ModID)
    if (mod > 0 && ModScript::GET(mod)) SendEvent(category, ACTION_USE_MOD, toText(mod));
  for (const int skill : std::array<int, 3>{StageUnitScript::passiveSkill, StageUnitScript::fixedSkill,
                                            hero->GetAdditionalSkillIndexWithDef()})
    SendEvent(category, ACTION_USE_SKILL, format("{0}_{1}", model, skill));
}

void FirebaseAnalytics::enqueue(AnalyticsInfo event) {
  if (!isInitialized) return;
  EVENT_LIST.push_back(std::move(event));
  if (!isPending(&FirebaseAnalytics::send)) every(0, SEND_DELAY, &FirebaseAnalytics::send);
}

void FirebaseAnalytics::send() {
  if (!EVENT_LIST.empty()) {
    services().analytics->send(nameOf(EVENT_LIST.front().category), EVENT_LIST.front().parameter);
    EVENT_LIST.pop_front();
  }
  if (EVENT_LIST.empty()) cancel(&FirebaseAnalytics::send);
}

// ---- Push messages

void FirebasePush::Initialize(bool available) {
  if (!available) return;
  awaitsToken = true;
  // The service survives a soft restart, but this object doesn't.
  const Ref<FirebasePush> push = this;
  services().push->subscribe(
      [push](const std::string& token) {
        if (push) push->OnTokenReceived(token);
      },
      [push](const PushMessages::Message& message) {
        if (push) OnMessageReceived(message);
      });
}

std::string FirebasePush::getRegistrationId() const {
  return SettingManager::Instance()->settingData.pushRegistrationId;
}

void FirebasePush::OnTokenReceived(const std::string& token) {
  if (!std::exchange(awaitsToken, false)) return;
  SettingManager::Instance()->settingData.pushRegistrationId = token;
  SettingManager::Instance()->SaveSetting();
}

void FirebasePush::OnMessageReceived(const PushMessages::Message& message) {
  const bool isNotification = !message.title.empty() || !message.body.empty();
  if (!isNotification || activeSceneName() == "GameStart") return;
  const auto simple = message.data.find("Simple");
  PopupAlarm::SHOW({}, message.title, simple == message.data.end() ? message.body : simple->second, true, {});
}
