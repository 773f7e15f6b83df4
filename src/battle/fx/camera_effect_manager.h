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
  void playEffect(Unit::RACE fallen);  // a new death begins it anew
  void StopDieEffect();

  // For whoever designs them: the looks of one race, into the content and from there.
  Unit::RACE race = Unit::RACE::HISTORY;
  void save() { save(*hexagons, 0); }
  void save(const engine::ScreenEffect& effect, int index);  // with 0 the next death shows it
  void load(engine::ScreenEffect& effect) const;
  void test() { playEffect(race); }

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
  void saveFog();  // the cameras' present looks become the stage's
  OPERATIONS(setFog, SwitchOnOff, saveFog)

 private:
  struct Look {
    engine::Ref<engine::ScreenEffect> effect;
    bool state = false;  // whether the stage wants it
  };

  void initComponent();

  std::array<Look, 5> looks;
};
