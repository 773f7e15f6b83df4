// A hero's abilities in numbers. Those from its rank and those from its item are added up.
#pragma once

struct Ability {
  float Hp = 0;
  float Atk = 0;
  float Def = 0;
  float AtkSpeed = 0;  // percent
  float MoveSpeed = 0;
  float CriticalRate = 0;  // percent
  float CriticalDamage = 0;
  float RandomDamage = 0;
  float Regen = 0;       // percent of the maximum hit points per second, on the battlefield
  float BreakRegen = 0;  // the same while the hero is off the battlefield
};
