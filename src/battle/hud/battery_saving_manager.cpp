#include "battle/hud/battery_saving_manager.h"

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battery_saving_mode.h"
#include "battle/hud/setting_panel.h"
#include "battle/loading/map_setting_manager.h"
#include "core/assets/resources.h"
#include "core/base/before_saving_settings.h"
#include "core/base/interruptions.h"
#include "core/sound/sound_manager.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(BatterySavingManager)

namespace {

constexpr int savingFrameRate = 20;

SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }
bool isInLobby() { return GameMaster::Instance()->LoadedScene == GameMaster::UIFLOW; }

[[maybe_unused]] const int listening = beforeSavingSettings.add([](SettingManager::SettingData& data) {
  if (const Ref<BatterySavingManager> saving = BatterySavingManager::Instance())
    data = saving->withPlayersSettings(data);
});

// False in the lobby, where the mode is suspended. The player gets there during the mode if a battle can't be loaded.
[[maybe_unused]] const int momentRegistration =
    registerMoment(Moment::DarkScreen, [] { return !isInLobby() && BatterySavingManager::Instance()->IsSavingMode(); });

void setVolumes(float music, float effects) {
  const Ref<SoundManager> sound = SoundManager::instance();
  if (!sound) return;
  sound->SetBGMVolume(music);
  sound->SetEffectVolume(effects);
}

void tellBattle(bool isOn) {
  const Ref<CameraManager> camera = battle::camera();
  camera->onSavingMode(isOn);
  // The overlay covers everything that these cameras would draw.
  camera->mainCamera->setEnabled(!isOn);
  camera->skillCamera->setEnabled(!isOn);
  const Ref<SettingPanel> panel = battle::mapSetting()->settingPanel;
  if (!panel) return;
  panel->LoadSetting();
  // The player needs the options to resume a paused battle.
  if (!isOn && battle::hub()->gameTimeManager->IsPaused()) panel->object().setActive(true);
}

}  // namespace

void BatterySavingManager::SetMode(bool isOn) {
  if (isInLobby() || (!isOn && !isSavingMode)) return;
  isSavingMode = isOn;
  isOn ? enter() : leave();
  tellBattle(isOn);
}

void BatterySavingManager::enter() {
  // Closing the options writes their switches, which are the player's own until now.
  if (const Ref<SettingPanel> options = battle::mapSetting()->settingPanel) options->object().setActive(false);
  SettingManager::SettingData& data = settings();
  if (!before)
    before = {data.soundBGMVolume, data.soundEffectVolume, data.chainSkill, targetFrameRate(), data.battleSettings};
  std::ranges::fill(data.battleSettings, false);
  data.soundBGMVolume = data.soundEffectVolume = 0;
  data.chainSkill = 0;
  setVolumes(0, 0);
  setTargetFrameRate(savingFrameRate);

  if (!batterySavingMode)
    batterySavingMode =
        copy(Resources::Load<SceneObject>("BatterySavingModePopup"), object())->get<BatterySavingMode>();
  batterySavingMode->SetActive(true);
  batterySavingMode->init(resultDataList);
}

void BatterySavingManager::leave() {
  if (batterySavingMode) batterySavingMode->SetActive(false);
  restore();
  settings() = withPlayersSettings(settings());
  before.reset();
}

// The volumes in the settings stay at 0, so that a battle that loads during the mode is silent.
void BatterySavingManager::restore() const {
  if (!before) return;
  settings().battleSettings = before->graphic;
  settings().chainSkill = before->chainSkill;
  setTargetFrameRate(before->frameRate);
  setVolumes(before->bgmVolume, before->effectVolume);
}

SettingManager::SettingData BatterySavingManager::withPlayersSettings(SettingManager::SettingData data) const {
  if (!before) return data;
  data.soundBGMVolume = before->bgmVolume;
  data.soundEffectVolume = before->effectVolume;
  data.chainSkill = before->chainSkill;
  data.battleSettings = before->graphic;
  return data;
}

void BatterySavingManager::ResetMode() {
  if (batterySavingMode) destroy(batterySavingMode->object());
  ResetModeReload();
}

void BatterySavingManager::ResetModeReload() {
  if (GameMaster::Instance()->IsFirstAutoBattle()) resultDataList.clear();
  if (batterySavingMode) batterySavingMode->SetActive(false);
  restore();
  // The lobby has no overlay, so the player couldn't leave the mode there: it is suspended until the next battle.
  if (isInLobby()) leave();
}

void BatterySavingManager::AddResultData(SharedRef<ResultUIData> data) {
  resultDataList.push_back(std::move(data));
  if (isSavingMode && batterySavingMode) batterySavingMode->init(resultDataList);
}
