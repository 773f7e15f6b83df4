#include "battle/fx/camera_effect_manager.h"

#include "app/game_master.h"
#include "battle/fx/camera_manager.h"
#include "battle/setup/loading/factory_manager.h"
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

// Seconds of game time.
constexpr float dieEffectDelay = 0.5f;
constexpr float dieEffectHold = 1;
constexpr float dieEffectFade = 1;

struct Settings {
  bool visible = false;
  float strength = 1;
  Color color;
  FIELDS(visible, strength, color)
};

// Empty when there are none.
std::string settingsOf(const ScreenEffect& effect, const std::string& variant) {
  const Ref<TextAsset> file = Resources::Load<TextAsset>("camera/" + effect.object().name + "_" + variant);
  return file ? file->text : "";
}

// What the text leaves out stays as it is. Tells whether the effect is meant to show.
bool applySettings(const std::string& text, ScreenEffect& effect) {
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

void CameraEffectManager::playEffect(Unit::RACE race) {
  const std::size_t index = std::size_t(race) - 1;
  if (index >= imageEffect0.size() || imageEffect0[index].empty()) return;
  StopDieEffect();
  applySettings(imageEffect0[index], *hexagons);
  coDieEffect = start(showDieEffect());
}

void CameraEffectManager::StopDieEffect() {
  coDieEffect.stop();
  if (hexagons) hexagons->setEnabled(false);
}

Sequence CameraEffectManager::showDieEffect() {
  co_await seconds(dieEffectDelay);
  hexagons->setEnabled(true);
  co_await seconds(dieEffectHold);
  const float full = hexagons->strength;
  for (float alpha = 1; alpha > 0; alpha -= gameClock().frameTime / dieEffectFade) {
    hexagons->strength = full * alpha;
    co_await nextFrame();
  }
  hexagons->strength = full;
  hexagons->setEnabled(false);
}

void FogManager::initComponent() {
  const CameraManager& rig = *FactoryManager::Instance()->CameraManager;
  const GameObject holders[] = {rig.mainCameraObject->find("Fog"), rig.mainCameraObject->find("Rain"),
                                rig.skillCameraObject->find("ColorFlash"), rig.skillCameraObject->find("Chromatic"),
                                rig.skillCameraObject->find("Hexagons")};
  for (std::size_t i = 0; i < looks.size(); ++i) looks[i].effect = holders[i]->get<ScreenEffect>();
}

void FogManager::setFog() {
  initComponent();
  const std::string stage = std::to_string(GameMaster::Instance()->SelectedStageID) + "-1";
  for (Look& look : looks) look.state = applySettings(settingsOf(*look.effect, stage), *look.effect);
  SwitchOnOff(true);
}

void FogManager::SwitchOnOff(bool isOn) {
  if (!looks.front().effect) initComponent();
  for (const Look& look : looks) look.effect->setEnabled(isOn && look.state);
}
