// The weather of a battle: how much it hinders the heroes, and what is seen of it.
#pragma once

#include <array>

#include "core/base/game_object.h"
#include "data/tables/stage_data_script.h"

class EnvironmentManager : public engine::Component {
  COMPONENT(EnvironmentManager, engine::Component)

  void SetEnvValue(StageDataScript::ENV kind, float value);  // NONE changes nothing
  StageDataScript::ENV GetEnvKind() const { return envKind; }
  // Returns the factor on the value that this weather reduces; 1 in other weather, and for monsters.
  float GetEnvValue(const StageUnitScript& unit, StageDataScript::ENV env) const;

  // Places the weather's effect at x = `posX` and z = `posY`. The effect is shown at the last two places.
  void SetEnvironmentEffectPosition(float posX, float posY);

  // Shows or hides the weather's effects, as the player's options say.
  void TurnEnvironmentEffect(bool isOn);
  bool settingSwitch = true;

 private:
  struct Effect {
    GameObject object;
    bool isPlaced = false;
  };

  void SetEnvironmentEffect();
  void resetEnvironmentEffect();
  void showEffects() const;

  StageDataScript::ENV envKind = StageDataScript::NONE;
  float envValue = 1;
  std::array<Effect, 2> envEffects;  // the older one first
};
