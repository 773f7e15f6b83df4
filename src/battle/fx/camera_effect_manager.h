// Looks that lie over the whole picture. Their settings are texts: "camera/Hexagons_HISTORY", "camera/Rain_3-1".
#pragma once

#include <array>
#include <string>

#include "core/base/game_object.h"
#include "data/tables/unit.h"

// On the main camera: a net in the colour of a fallen hero's race.
class CameraEffectManager : public engine::Component {
  COMPONENT(CameraEffectManager, engine::Component)

  engine::Ref<engine::ScreenEffect> hexagons;
  FIELDS(hexagons)

  void init();
  void playEffect(Unit::RACE race);  // a new death begins it anew
  void StopDieEffect();

  void onDisabled() override { StopDieEffect(); }

 private:
  engine::Sequence showDieEffect();

  std::array<std::string, 3> imageEffect0;  // settings by race; empty: no effect
  engine::SequenceHandle coDieEffect;
};

// For a scene that wants them: gives the cameras the looks of the selected stage, and switches them as a group.
class FogManager : public engine::Component {
  COMPONENT(FogManager, engine::Component)

  void setFog();
  void SwitchOnOff(bool isOn);
  OPERATIONS(setFog, SwitchOnOff)

 private:
  struct Look {
    engine::Ref<engine::ScreenEffect> effect;
    bool state = false;  // whether the stage wants it
  };

  void initComponent();

  std::array<Look, 5> looks;
};
