// A hero of the player or an opponent. So far only who it is, and what its pictures and sounds are called.
#pragma once

#include <array>
#include <string>

#include "core/table.h"
#include "engine/base/fields.h"

class StageUnitScript;

// As the server describes one.
struct HeroInfo {
  int id = 0;
  int skin = 0;
  int spray = 0;
  int r = 0;                                   // rank
  int t = 0;                                   // tech
  int s = 0;                                   // the choice of the additional skill
  int i = 0;                                   // item
  int m0 = 0, m1 = 0, m2 = 0, m3 = 0, m4 = 0;  // mods
  FIELDS(id, skin, spray, r, t, s, i, m0, m1, m2, m3, m4)
};

class HeroData {
 public:
  HeroData(const HeroInfo& user_hero_info, bool isOwn);

  TableRow<StageUnitScript> UNIT_SCRIPT;
  std::array<int, 5> ModID{};  // 0: the slot is empty
  int Tech = 0;                // strengthens its item

  // The key of its face: "f_" and this is the sprite's name.
  std::string GetFace() const;

  // Names of clips.
  std::string GetComeSound() const { return sound("come"); }
  std::string GetCheerSound() const { return sound("cheer"); }
  std::string GetDeathSound() const { return sound("death"); }
  std::string GetGetHitSound() const { return sound("gethit"); }
  std::string GetCastingSound(int skillNum) const { return sound("casting", skillNum); }
  std::string GetShoutSound() const;  // one of its shouts
  std::string GetShoutSound(int i) const { return sound("shout", i); }
  int GetDefenceKind() const;

 private:
  std::string sound(const char* kind) const;
  std::string sound(const char* kind, int number) const;

  HeroInfo info;
};
