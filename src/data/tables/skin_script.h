// Skins, which change the look of a hero.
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
  Unit::DEFENCE_KIND DefenceKind = Unit::DEFENCE_KIND::MISS;  // replaces the hero's own kind of defence
  // If not 0, neither super balls nor the day's offer contain it.
  int SpecialDrop = 0;

  static std::vector<TableRow<SkinScript>> GET_LIST_FROM_HERO(int hero_id);

  // Only legendary skins have their own sounds.
  bool HaveSound() const { return Rank == UIDefine::LEGENDARY; }
  std::string GetFace() const;        // key of the face, "maren_1"
  std::string GetModelForUI() const;  // "maren_1_ui"
  std::string GetNameWithColor() const;

  void read(Cells& row);
};
