/*
 * Shows a stage's environment, as effects placed in the scene or, for rain, through the camera,
 * and supplies the value that goes with it. SetEnvValue() builds the effects, which stay hidden
 * until SetEnvironmentEffectPosition() places them. Building, placing and switching each end in
 * showEffects().
 */
#include "battle/terrain/environment_manager.h"

#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "core/assets/object_pool.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(EnvironmentManager)

void EnvironmentManager::SetEnvValue(StageDataScript::ENV kind, float value) {
  if (kind == StageDataScript::NONE) return;
  envKind = kind;
  envValue = value;
  SetEnvironmentEffect();
}

float EnvironmentManager::GetEnvValue(const StageUnitScript& unit, StageDataScript::ENV env) const {
  // Other kinds of unit, or another environment than the current one, get 1, which leaves a
  // product unchanged.
  return env == envKind && Unit::isHeroDirectionKind(unit.kind) ? envValue : 1;
}

void EnvironmentManager::SetEnvironmentEffect() {
  resetEnvironmentEffect();
  if (envKind != StageDataScript::RAIN && envKind != StageDataScript::ALL) {
    const std::string name = "enviroment_effect_" + std::to_string(envKind);
    const GameObject prefab = ObjectPool::Instance()->loadingprefabs->getPrefab(name);
    for (Effect& effect : envEffects) effect.object = copy(prefab, object().parent());
  }
  showEffects();
}

void EnvironmentManager::resetEnvironmentEffect() {
  // Resetting the whole entry also clears `isPlaced`, so new effects start hidden.
  for (Effect& effect : envEffects) destroy(std::exchange(effect, {}).object);
}

void EnvironmentManager::SetEnvironmentEffectPosition(float posX, float posY) {
  Effect& oldest = envEffects.front();
  if (!oldest.object) return;
  oldest.object->setActive(false);  // so that it restarts
  oldest.object->setLocalPosition({posX, 0, posY});
  oldest.isPlaced = true;
  // The effect just placed goes to the back, and the one from there is moved by the next call.
  std::swap(oldest, envEffects.back());
  showEffects();
}

void EnvironmentManager::TurnEnvironmentEffect(bool isOn) {
  settingSwitch = isOn;
  showEffects();
}

void EnvironmentManager::showEffects() const {
  if (envKind == StageDataScript::NONE) return;
  for (const Effect& effect : envEffects)
    if (effect.object) effect.object->setActive(settingSwitch && effect.isPlaced);
  const bool rains = settingSwitch && envKind == StageDataScript::RAIN;
  battle::camera()->SetCameraEnvironmentEffect(rains);
}
