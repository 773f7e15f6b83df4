#include "lobby/options/sound_page.h"

#include <utility>

#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "engine/ui/slider.h"

using namespace engine;

REGISTER(SoundPage)

namespace {

SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }

}  // namespace

void SoundPage::onStarted() {
  bgmVolume->setValue(settings().soundBGMVolume);
  effectVolume->setValue(settings().soundEffectVolume);
  bgmVolume->changed.add(this, &SoundPage::setBGMVolume);
  effectVolume->changed.add(this, &SoundPage::setEffectVolume);
  bgmVolume->released.add(this, [this](float) { save(); });
  effectVolume->released.add(this, [this](float) {
    save();
    SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  });
}

void SoundPage::setBGMVolume(float volume) {
  settings().soundBGMVolume = volume;
  SoundManager::instance()->SetBGMVolume(volume);
  isChange = true;
}

void SoundPage::setEffectVolume(float volume) {
  settings().soundEffectVolume = volume;
  SoundManager::instance()->SetEffectVolume(volume);
  isChange = true;
}

void SoundPage::save() {
  if (std::exchange(isChange, false)) SettingManager::Instance()->SaveSetting();
}
