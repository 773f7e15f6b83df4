// What heroes wear in place of their everyday clothes.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"
#include "core/ui/ui_define.h"
#include "data/tables/unit.h"

class SkinScript : public Table<SkinScript> {
 public:
  int ID = 0;
  int HeroID = 0;
  UIDefine::RANK Rank = UIDefine::NONE;
  std::string Name;
  Unit::DEFENCE_KIND DefenceKind = Unit::DEFENCE_KIND::MISS;  // of the hero who wears it
  int SpecialDrop = 0;                                        // not 0: the shop never offers it by itself

  static std::vector<TableRow<SkinScript>> GET_LIST_FROM_HERO(int hero_id);

  // Legendary ones come with sounds of their own.
  bool HaveSound() const { return Rank == UIDefine::LEGENDARY; }
  std::string GetFace() const;        // "maren_1", as the face is called
  std::string GetModelForUI() const;  // "maren_1_ui"
  std::string GetNameWithColor() const;

  void read(Cells& row);
};
