#include "lobby/options/language_page.h"

#include "app/game_end.h"
#include "core/base/setting_manager.h"
#include "core/ui/popup_message.h"
#include "engine/base/format.h"
#include "lobby/options/choices.h"

using namespace engine;

REGISTER(LanguagePage)

void LanguagePage::onStarted() {
  beforeLanguage = SettingManager::Instance()->settingData.local;
  showLanguage(beforeLanguage);
  onChoice(languageList, this, [this](int i) { setLocalIndex(i); });
}

void LanguagePage::setLocalIndex(int index) {
  if (index == beforeLanguage || index == afterLanguage) return;
  afterLanguage = index;
  const std::string text = format(Lang::MSG("CHANGE_LANGUAGE_QUESTION"), Lang::MSG("LANGUAGE", beforeLanguage),
                                  Lang::MSG("LANGUAGE", index));
  const auto change = [index] {
    SettingManager::Instance()->settingData.local = index;
    SettingManager::Instance()->SaveSetting();
    GameEnd::DestorySingletonAndGameStart();
  };
  const auto stay = [this] {
    afterLanguage = -1;
    showLanguage(beforeLanguage);
  };
  PopupMessage::QUESTION({}, "", text, "", true, change, stay);
}

void LanguagePage::showLanguage(int index) { languageList.at(std::size_t(index))->setOn(true); }
