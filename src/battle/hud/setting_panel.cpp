#include "battle/hud/setting_panel.h"

#include "battle/chain/chain_attack_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/effect_layer_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/terrain/environment_manager.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/ui/option_row.h"
#include "core/ui/variable_screen.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(SettingPanel)

namespace {

SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }

// Returns a part of the battle; nullptr while the battle's scene is being left.
template <class T>
Ref<T> found(Ref<T> StageResourceManager::* part) {
  const Ref<StageResourceManager> hub = battle::hub();
  return hub ? (*hub).*part : nullptr;
}

// Applies switches that take effect at once. The others are read when something is about to be shown.
void apply(int type, bool isOn) {
  EffectLayerManager& layers = EffectLayerManager::getInstance();
  switch (type) {
    case SettingPanel::BLUE_HP_GAUGE: return layers.toggleHPGaugeLayer(true, isOn);
    case SettingPanel::RED_HP_GAUGE: return layers.toggleHPGaugeLayer(false, isOn);
    case SettingPanel::BLUE_SKILL: return layers.toggleSkillLayer(true, isOn);
    case SettingPanel::RED_SKILL: return layers.toggleSkillLayer(false, isOn);
    case SettingPanel::BUFF_DEBUFF_EFFECT: return layers.toggleLayer(EffectLayerManager::buff_debuff_effect, isOn);
    case SettingPanel::ATTACK_SKILL_EFFECT: return layers.toggleLayer(EffectLayerManager::attack_skill_effect, isOn);
    case SettingPanel::DEATH_EFFECT: return layers.toggleLayer(EffectLayerManager::death_effect, isOn);
    case SettingPanel::ENVIROMENT_EFFECT:
      if (const auto weather = found(&StageResourceManager::enviromentmanager)) weather->TurnEnvironmentEffect(isOn);
      break;
    case SettingPanel::CHAIN_AUTO_USE:
      if (const auto attacks = found(&StageResourceManager::chainAttackManager)) attacks->isBlueAutoUse = isOn;
      break;
  }
}

}  // namespace

void SettingPanel::onEnabled() {
  LoadSetting();
  qualityBefore = GetQuality();
  const Ref<TutorialManager> tutorial = TutorialManager::Instance();
  EndButton->setInteractable(!tutorial->isPlay && !tutorial->isPause);
  labelStopButton();
}

void SettingPanel::makeToggles() {
  for (const BattleSwitches::Row& row : BattleSwitches::table) {
    const std::string name = nameOf(row.type);
    toggles.push_back(addOptionRow(Switches, name, "SETTING_" + name)->get<Toggle>());
    toggles.back()->changed.add(this, [this, type = row.type](bool) { SetEffect(type); });
  }
}

void SettingPanel::LoadSetting() {
  if (toggles.empty()) makeToggles();
  const SettingManager::SettingData& data = settings();
  for (int i = 0; i < int(toggles.size()); ++i) {
    toggles[std::size_t(i)]->setOn(i == CHAIN_EFFECT ? data.chainSkill == 1 : data.battleSettings.at(std::size_t(i)));
    SetEffect(i);  // even if unchanged, because a new battle shows everything at first
  }
  sliders.at(0)->setValue(data.soundBGMVolume);
  sliders.at(1)->setValue(data.soundEffectVolume);
}

void SettingPanel::SetEffect(int type) {
  const std::size_t place = std::size_t(type);
  if (place >= toggles.size() || place >= settings().battleSettings.size()) return;
  const bool isOn = toggles[place]->isOn();
  settings().battleSettings[place] = isOn;
  apply(type, isOn);
}

void SettingPanel::SetVolume(int slider) {
  const float volume = sliders.at(std::size_t(slider))->value();
  if (slider == 0) {
    settings().soundBGMVolume = volume;
    SoundManager::instance()->SetBGMVolume(volume);
  } else {
    settings().soundEffectVolume = volume;
    SoundManager::instance()->SetEffectVolume(volume);
  }
}

int SettingPanel::GetQuality() const {
  int score = 0;
  for (const BattleSwitches::Row& row : BattleSwitches::table)
    if (toggles.at(row.type)->isOn()) score += row.weight;
  return score > 24 ? 2 : score > 14 ? 1 : 0;
}

// Switches with weight 0 follow the graphics class; the others keep the player's choice.
void SettingPanel::SetQuality(int quality) {
  SettingManager::SettingData& data = settings();
  if (quality == data.graphic) return;
  data.graphic = quality;
  const std::deque<bool> chosen = data.battleSettings;
  SettingManager::Instance()->setGraphic(quality);
  for (const BattleSwitches::Row& row : BattleSwitches::table)
    if (row.weight > 0) data.battleSettings[row.type] = chosen.at(row.type);
  LoadSetting();
}

void SettingPanel::onDisabled() {
  const Ref<SettingManager> manager = SettingManager::Instance();
  if (!manager) return;
  const Ref<BatterySavingManager> saving = BatterySavingManager::Instance();
  settings().chainSkill = settings().battleSettings.at(CHAIN_EFFECT);  // first, as SetQuality shows the settings anew
  const int quality = GetQuality();  // may differ from the class that the player chose in the lobby
  if (quality != qualityBefore && (!saving || !saving->IsSavingMode())) SetQuality(quality);
  manager->SaveSetting();
}

void SettingPanel::onFrame() {
  if (!input().pointerWentDown() || object().get<CanvasGroup>()->alpha < 1) return;
  if (!object().getInParents<Canvas>()->letsPointerIn()) return;  // a cut-scene hides the panel
  const Rectangle& panel = *Panel->rectangle();
  const Vec2 touch = Vec2(Panel->toLocal(Vec3(canvasPoint(input().pointer()), 0)));
  if (!panel.area().contains(touch)) Close();
}

void SettingPanel::Close() {
  if (object().activeInTree() && !isPausing()) object().get<VariableScreen>()->Done();
}

void SettingPanel::OnClickEndButton() { found(&StageResourceManager::battleManager)->ClickQuestionExitButton(); }

void SettingPanel::OnClickStopButton() {
  const Ref<BattleManager> battle = found(&StageResourceManager::battleManager);
  if (battle->IsLockPauseButton()) return;
  battle->ClickPauseButton();
  labelStopButton();
}

void SettingPanel::OnBackKey() { gameClock().timeScale > 0 ? Close() : OnClickStopButton(); }

bool SettingPanel::isPausing() const {
  return gameClock().timeScale == 0 || found(&StageResourceManager::battleManager)->IsLockPauseButton();
}

void SettingPanel::labelStopButton() { StopButtonLabel->setText(Lang::MSG(isPausing() ? "ResumeBattle" : "Stop")); }
