#include "lobby/options/push_page.h"

#include "core/base/setting_manager.h"
#include "core/ui/option_row.h"
#include "core/ui/widgets/image_toggle_btn.h"
#include "engine/scene/scene_object.h"
#include "login/account_requests.h"

using namespace engine;

REGISTER(PushPage)

namespace {

using SettingData = SettingManager::SettingData;

struct Message {
  const char* name;
  const char* textKey;
  const char* kind;  // name in the request
  // nullptr: only the server stores the choice, and the switch starts as on.
  int SettingData::* stored = nullptr;
  std::optional<std::string> PushChange::* answer = nullptr;
};
constexpr Message messages[] = {
    {"announce", "SETTING_PUSH_ANNOUNCE", "notice", &SettingData::pushAnnounce, &PushChange::notice},
    {"mission", "SETTING_PUSH_MISSION", "mission_complete", &SettingData::pushMission, &PushChange::mission_complete},
    {"question", "SETTING_PUSH_QUESTION", "customer"},
    {"advertisement", "SETTING_PUSH_ADVERTISEMENT", "advertising", &SettingData::pushAdvertisement,
     &PushChange::advertising},
};

}  // namespace

void PushPage::onCreated() {
  const SettingData& data = SettingManager::Instance()->settingData;
  for (const Message& each : messages) {
    const Ref<ImageToggleBtn> toggle = addOptionRow(Switches, each.name, each.textKey)->get<ImageToggleBtn>();
    if (!each.stored || data.*each.stored) toggle->noMoveEffectSwitch();
    toggle->change = {{Ref<Component>(this), "changePush", int(toggles.size())}};
    toggles.push_back(toggle);
  }
}

void PushPage::changePush(int row) {
  const Ref<ImageToggleBtn> toggle = toggles.at(std::size_t(row));
  PushChange::Request(messages[row].kind, toggle->IsOn(),
                      [toggle](const PushChange& reply) { storePush(reply, toggle); });
}

// Stores the choice that the server has confirmed. The page may be closed by then.
void PushPage::storePush(const PushChange& reply, const Ref<ImageToggleBtn>& toggle) {
  if (!reply.IsSucceed()) {
    if (toggle) toggle->noMoveEffectSwitch();  // restores the previous state
    return;
  }
  const Ref<SettingManager> settings = SettingManager::Instance();
  for (const Message& each : messages)
    if (each.answer && reply.*each.answer) settings->settingData.*each.stored = *(reply.*each.answer) == "on";
  settings->SaveSetting();
}
