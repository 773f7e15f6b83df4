// A spray, a mod, an item or a hero, for the screens that treat them alike.
#pragma once

#include <string>

#include "core/ui/ui_define.h"
#include "data/records/record_types.h"

struct Piece {
  using Kind = RecordTypes::Kind;
  Kind kind = Kind::Mod;
  int id = 0;

  bool isKnown() const;
  UIDefine::RANK rank() const;  // NONE for a hero
  int owned() const;            // copies in the inventory
  std::string name() const;
  std::string nameWithColor() const;
  std::string nameWithGrade() const;  // which legendary items have; it stands first, as long names are cut

  // Of mods and items; empty for the others.
  std::string effect() const;
  std::string inscription() const;
  std::string obtainPath() const;
};
