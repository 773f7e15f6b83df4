#include "login/select_lang_popup.h"

#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "engine/ui/toggle.h"

using namespace engine;

REGISTER(SelectLangPopup)

void SelectLangPopup::onCreated() {
  for (int i = 0; i < int(languageList.size()); ++i)
    languageList[std::size_t(i)]->changed.add(this, [this, i](bool on) {
      if (on) setLocalIndex(i);
    });
  setLocal(SettingManager::Instance()->getLocal());
}

void SelectLangPopup::setLocal(int index) {
  selectLangIndex = index;
  isLock = true;
  for (int i = 0; i < int(languageList.size()); ++i) languageList[std::size_t(i)]->setOn(i == index);
  isLock = false;
}

void SelectLangPopup::setLocalIndex(int index) {
  if (isLock) return;
  SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  selectLangIndex = index;
}

void SelectLangPopup::Save() {
  SettingManager::Instance()->settingData.local = selectLangIndex;
  SettingManager::Instance()->SaveSetting();
}
