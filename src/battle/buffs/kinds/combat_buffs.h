// Buffs on hiding, healing, damage and the weather that do something of their own. Immunities, drains, reflection and
// curses are plain buffs, which the hit or the heal asks for.
#pragma once

#include "battle/buffs/ibuff.h"
#include "battle/buffs/stage_buff_handler.h"

// Its enemies let go of targets that are hidden.
class BuffTargetReset : public IBuff {
 public:
  void DoBegin() override;
};

// It is hidden from enemies that have no eye for it.
class BuffDontTarget : public IBuff {
 public:
  void DoBegin() override;
  void DoEnd() override;
};

// Heals Value percent of the maximum, once.
class BuffRegenHp : public IBuff {
 public:
  void DoBegin() override;
};

// With a chance of Value percent a low unit dies of despair, and any other is frightened.
class BuffLowUnitDeath : public IBuff {
 public:
  void DoBegin() override;
};

// Value times the attacker's damage, after the row's Timer.
class BuffTimeLimitDamage : public IBuff {
 public:
  void DoBegin() override;
};

// The weather doesn't touch it. A switch, not a count: of two alike, the first that ends takes it away.
template <StageDataScript::ENV weather>
class WeatherImmuneBuff : public IBuff {
 public:
  void DoBegin() override {
    IBuff::DoBegin();
    buffhandler->SetEnviromentImmune(weather, true);
  }
  void DoEnd() override {
    IBuff::DoEnd();
    buffhandler->SetEnviromentImmune(weather, false);
  }
};
using BuffHotImmune = WeatherImmuneBuff<StageDataScript::HOT>;
using BuffRainImmune = WeatherImmuneBuff<StageDataScript::RAIN>;
using BuffSnowImmune = WeatherImmuneBuff<StageDataScript::SNOW>;
using BuffFogImmune = WeatherImmuneBuff<StageDataScript::FOG>;
using BuffDustImmune = WeatherImmuneBuff<StageDataScript::DUST>;
using BuffMagneticImmune = WeatherImmuneBuff<StageDataScript::MAGNETIC>;
using BuffEnvImmune = WeatherImmuneBuff<StageDataScript::ALL>;
