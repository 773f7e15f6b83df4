/*
 * Loads the settings of screen effects from text files, applies them and plays the effect that
 * follows a death. The first manager keeps one text per race in memory and runs a single timed
 * sequence on the hexagons. The second ties five effects to the selected stage and remembers for
 * each whether it should be visible. Both use the same helpers, which set strength and colour but
 * leave switching an effect on to the caller.
 */
#include "battle/fx/camera_effect_manager.h"

#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "battle/loading/battle_mode.h"
#include "core/assets/edited_content.h"
#include "core/assets/resources.h"
#include "engine/data/json.h"
#include "engine/data/pictures.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(CameraEffectManager)
REGISTER(FogManager)

namespace {

// Durations in seconds of game time.
constexpr float dieEffectDelay = 0.5f;
constexpr float dieEffectHold = 1;
constexpr float dieEffectFade = 1;

struct Settings {
  bool visible = false;
  float strength = 1;
  Color color;
  FIELDS(visible, strength, color)
};

std::string fileNameOf(const ScreenEffect& effect, const std::string& variant) {
  return effect.object().name + "_" + variant;
}

// Returns an empty text if there are no settings.
std::string settingsOf(const ScreenEffect& effect, const std::string& variant) {
  const Ref<TextAsset> file = Resources::Load<TextAsset>("camera/" + fileNameOf(effect, variant));
  return file ? file->text : "";
}

std::string saveSettings(const ScreenEffect& effect, const std::string& variant) {
  // What is saved as visible is whether the effect is enabled at this moment.
  std::string text = toJson(Settings{effect.isEnabled(), effect.strength, effect.color}) + "\n";
  writeContentFile(folders().content / "packages/battle/camera" / (fileNameOf(effect, variant) + ".json"), text);
  return text;
}

// Stage 12 gives "12-1", so an effect on the object "Fog" uses the file "Fog_12-1".
std::string selectedStage() { return std::to_string(battleMode().stage) + "-1"; }

// Applies the settings that the text contains. Returns whether the effect should be visible.
bool applySettings(const std::string& text, ScreenEffect& effect) {
  // Starts from the effect's present values, so an empty text changes nothing. A faulty text is
  // only logged.
  Settings settings{effect.isEnabled(), effect.strength, effect.color};
  if (text.empty()) return settings.visible;
  if (const JsonError error = fromJson(text, settings)) logWarning(effect.object().name + ": " + error.text);
  effect.strength = settings.strength;
  effect.color = settings.color;
  return settings.visible;
}

}  // namespace

void CameraEffectManager::init() {
  for (std::size_t i = 0; i < imageEffect0.size(); ++i)
    imageEffect0[i] = settingsOf(*hexagons, nameOf(Unit::RACE(i + 1)));
}

void CameraEffectManager::playEffect(Unit::RACE fallen) {
  // Races count from 1. A value of 0 wraps round to a huge index, which the size test below
  // rejects.
  const std::size_t index = std::size_t(fallen) - 1;
  if (index >= imageEffect0.size() || imageEffect0[index].empty()) return;
  // Stopping in the middle of a fade leaves the strength lowered; applySettings() then sets it
  // from the text again.
  StopDieEffect();
  applySettings(imageEffect0[index], *hexagons);
  coDieEffect = start(showDieEffect());
}

void CameraEffectManager::StopDieEffect() {
  coDieEffect.stop();
  if (hexagons) hexagons->setEnabled(false);
}

void CameraEffectManager::save(const ScreenEffect& effect, int index) {
  const std::string text = saveSettings(effect, nameOf(race));
  const std::size_t own = std::size_t(race) - 1;
  // Keeps the text in memory in step with the file, so the next playEffect() shows the new
  // settings.
  if (index == 0 && own < imageEffect0.size()) imageEffect0[own] = text;
}

void CameraEffectManager::load(ScreenEffect& effect) const { applySettings(settingsOf(effect, nameOf(race)), effect); }

Sequence CameraEffectManager::showDieEffect() {
  co_await seconds(dieEffectDelay);
  hexagons->setEnabled(true);
  co_await seconds(dieEffectHold);
  // The fade lowers the strength itself, so the full value is kept and put back once the effect is
  // off. With delay and hold the whole takes 2.5 seconds.
  const float full = hexagons->strength;
  for (float alpha = 1; alpha > 0; alpha -= gameClock().frameTime / dieEffectFade) {
    hexagons->strength = full * alpha;
    co_await nextFrame();
  }
  hexagons->strength = full;
  hexagons->setEnabled(false);
}

void FogManager::initComponent() {
  const CameraManager& rig = *battle::camera();
  // The order decides which entry of looks gets which effect.
  const GameObject holders[] = {rig.mainCameraObject->find("Fog"), rig.mainCameraObject->find("Rain"),
                                rig.skillCameraObject->find("ColorFlash"), rig.skillCameraObject->find("Chromatic"),
                                rig.skillCameraObject->find("Hexagons")};
  for (std::size_t i = 0; i < looks.size(); ++i) looks[i].effect = holders[i]->get<ScreenEffect>();
}

void FogManager::setFog() {
  initComponent();
  // Only the state is noted here; SwitchOnOff() does the enabling, and can later hide and show the
  // same effects again.
  for (Look& look : looks) look.state = applySettings(settingsOf(*look.effect, selectedStage()), *look.effect);
  SwitchOnOff(true);
}

void FogManager::SwitchOnOff(bool isOn) {
  // Allows a call before setFog(), when the effects haven't been looked up yet.
  if (!looks.front().effect) initComponent();
  for (const Look& look : looks) look.effect->setEnabled(isOn && look.state);
}

void FogManager::saveFog() {
  initComponent();
  for (const Look& look : looks) saveSettings(*look.effect, selectedStage());
}
