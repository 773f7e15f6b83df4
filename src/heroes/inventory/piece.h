// A spray, a mod, an item or a hero, for screens that handle them in the same way.
#pragma once

#include <string>

#include "core/ui/ui_define.h"
#include "data/records/record_types.h"

struct Piece {
  using Kind = RecordTypes::Kind;
  Kind kind = Kind::Mod;
  int id = 0;

  bool isKnown() const;
  UIDefine::RANK rank() const;  // NONE for heroes
  int owned() const;            // copies in the inventory
  std::string name() const;
  std::string nameWithColor() const;
  std::string nameWithGrade() const;  // the grade, which legendary items have, comes first, as long names are cut off

  // For mods and items; empty for the others.
  std::string effect() const;
  std::string quotedDescription() const;
  std::string obtainPath() const;
};
