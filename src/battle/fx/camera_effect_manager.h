// Full-screen effects of the cameras. Their settings are text assets, such as "camera/Hexagons_HISTORY".
#pragma once

#include <array>
#include <string>

#include "core/base/game_object.h"
#include "data/tables/unit.h"

// Component of the main camera: shows a hexagonal net in the colour of a fallen hero's race.
class CameraEffectManager : public engine::Component {
  COMPONENT(CameraEffectManager, engine::Component)

  engine::Ref<engine::ScreenEffect> hexagons;
  FIELDS(hexagons)

  void init();
  void playEffect(Unit::RACE fallen);  // another death restarts it
  void StopDieEffect();

  // For editing the effects: `save` writes the settings of one race to the content, `load` reads them.
  Unit::RACE race = Unit::RACE::HISTORY;
  void save() { save(*hexagons, 0); }
  void save(const engine::ScreenEffect& effect, int index);  // `index` 0: the next death already uses these settings
  void load(engine::ScreenEffect& effect) const;
  void test() { playEffect(race); }

  void onDisabled() override { StopDieEffect(); }

 private:
  engine::Sequence showDieEffect();

  std::array<std::string, 3> imageEffect0;  // settings by race; empty: no effect
  engine::SequenceHandle coDieEffect;
};

// Optional component of a scene: applies the selected stage's effects to the cameras, and switches them all on or off.
class FogManager : public engine::Component {
  COMPONENT(FogManager, engine::Component)

  void setFog();
  void SwitchOnOff(bool isOn);
  void saveFog();  // stores the cameras' present effects as those of the stage
  OPERATIONS(setFog, SwitchOnOff, saveFog)

 private:
  struct Look {
    engine::Ref<engine::ScreenEffect> effect;
    bool state = false;  // whether the stage uses it
  };

  void initComponent();

  std::array<Look, 5> looks;
};
