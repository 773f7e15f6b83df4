// The numbers that a hero fights with. Those of its rank and those of its item add up.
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
  float Regen = 0;       // percent, in battle
  float BreakRegen = 0;  // percent, out of it
};
