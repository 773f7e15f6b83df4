#include "lobby/options/setting_option.h"

#include <utility>

#include "app/game_end.h"
#include "app/start/terms_of_use.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/ui/fps_counter.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_view_manager.h"
#include "core/ui/widgets/image_toggle_btn.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "net/requests/account_requests.h"
#include "net/services/google_play_manager.h"

using namespace engine;

REGISTER(SettingOption)

namespace {

constexpr float fadeTime = 0.5f;  // seconds

SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }

// Calls with the number of the one that the player switched on.
template <class Choose>
void onChoice(const std::vector<Ref<Toggle>>& toggles, const Ref<Object>& owner, Choose choose) {
  for (int i = 0; i < int(toggles.size()); ++i)
    toggles[std::size_t(i)]->changed.add(owner, [choose, i](bool on) {
      if (on) choose(i);
    });
}

void show(const Ref<ImageToggleBtn>& toggle, bool on) {
  if (toggle->IsOn() != on) toggle->noMoveEffectSwitch();
}

}  // namespace

void SettingOption::onEnabled() {
  OnClickDivisionButton(0);
  opening = start(fade(true));
}

void SettingOption::onStarted() {
  const SettingManager::SettingData& data = settings();
  bgmVolume->setValue(data.soundBGMVolume);
  effectVolume->setValue(data.soundEffectVolume);
  show(advertisement, data.pushAdvertisement);
  show(announce, data.pushAnnounce);
  show(mission, data.pushMission);
  show(frame, data.frame);
  qualitys.at(std::size_t(data.graphic))->setOn(true);
  beforeLanguage = data.local;
  showLanguage(beforeLanguage);
  showAccount();

  bgmVolume->changed.add(this, &SettingOption::setBGMVolume);
  effectVolume->changed.add(this, &SettingOption::setEffectVolume);
  bgmVolume->released.add(this, [this](float) { save(); });
  effectVolume->released.add(this, [this](float) {
    save();
    SoundManager::instance()->PlayUISound(SoundManager::button_touch);
  });
  onChoice(qualitys, this, [this](int i) { setGraphic(i); });
  onChoice(languageList, this, [this](int i) { setLocalIndex(i); });
}

void SettingOption::onFrame() { fpsText->setText(object().get<FPSCounter>()->fps()); }

void SettingOption::onDisabled() { showMove(false); }

void SettingOption::OnClickDivisionButton(int tab) {
  for (int i = 0; i < int(divisionViews.size()); ++i) {
    divisionViews[std::size_t(i)]->setActive(i == tab);
    DivisionHighlightImages[std::size_t(i)]->setActive(i == tab);
  }
}

void SettingOption::close() {
  if (closing.running()) return;
  save();
  IgnoreClicks::ON(fadeTime);
  opening.stop();
  closing = start(fade(false));
}

void SettingOption::save() {
  if (std::exchange(isChange, false)) SettingManager::Instance()->SaveSetting();
}

Sequence SettingOption::fade(bool isIn) {
  const Ref<CanvasGroup> group = object().get<CanvasGroup>();
  for (float time = 0; time < fadeTime; time += gameClock().frameTime) {
    group->alpha = isIn ? time / fadeTime : 1 - time / fadeTime;
    co_await nextFrame();
  }
  group->alpha = isIn;
  if (!isIn) object().setActive(false);
}

void SettingOption::setBGMVolume(float volume) {
  settings().soundBGMVolume = volume;
  SoundManager::instance()->SetBGMVolume(volume);
  isChange = true;
}

void SettingOption::setEffectVolume(float volume) {
  settings().soundEffectVolume = volume;
  SoundManager::instance()->SetEffectVolume(volume);
  isChange = true;
}

void SettingOption::setGraphic(int graphic) {
  settings().graphic = graphic;
  SettingManager::Instance()->setGraphic(graphic);
  SettingManager::Instance()->SaveSetting();
}

void SettingOption::setFrame() {
  settings().frame = frame->IsOn();
  SettingManager::Instance()->setFps();
  SettingManager::Instance()->SaveSetting();
}

void SettingOption::changePush(const char* kind, const Ref<ImageToggleBtn>& toggle) {
  PushChange::Request(kind, toggle->IsOn(), [toggle](const PushChange& reply) { storePush(reply, toggle); });
}

// The server decides. Its answer may come when the popup is closed already.
void SettingOption::storePush(const PushChange& reply, const Ref<ImageToggleBtn>& toggle) {
  if (!reply.IsSucceed()) {
    if (toggle) toggle->noMoveEffectSwitch();  // back to what still holds
    return;
  }
  const auto store = [](int& flag, const std::optional<std::string>& answer) {
    if (answer) flag = *answer == "on";
  };
  store(settings().pushAdvertisement, reply.advertising);
  store(settings().pushAnnounce, reply.notice);
  store(settings().pushMission, reply.mission_complete);
  SettingManager::Instance()->SaveSetting();
}

void SettingOption::setLocalIndex(int index) {
  if (isLock || index == beforeLanguage || index == afterLanguage) return;
  afterLanguage = index;
  const std::string text = format(Lang::MSG("CHANGE_LANGUAGE_QUESTION"), Lang::MSG("LANGUAGE", beforeLanguage),
                                  Lang::MSG("LANGUAGE", index));
  const auto change = [index] {
    settings().local = index;
    SettingManager::Instance()->SaveSetting();
    GameEnd::DestorySingletonAndGameStart();
  };
  const auto stay = [this] {
    afterLanguage = -1;
    showLanguage(beforeLanguage);
  };
  PopupMessage::QUESTION({}, "", text, "", true, change, stay);
}

void SettingOption::showLanguage(int index) {
  isLock = true;
  languageList.at(std::size_t(index))->setOn(true);
  isLock = false;
}

void SettingOption::clickTerms() { TermsOfUse::OPEN(); }

void SettingOption::clickQuestion() {
  close();
  UIViewManager::Instance()->PushView(View::question);
}

void SettingOption::clickShowAchievement() { GooglePlayManager::Instance()->Achievement->ShowAchievementsUI(); }
