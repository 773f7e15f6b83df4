#include "data/tables/skin_script.h"

#include <algorithm>

#include "data/tables/ranked.h"
#include "data/tables/stage_unit_script.h"

namespace {
const TableFile<SkinScript> file("hero_skin");
}

void SkinScript::read(Cells& row) {
  row.read(ID);
  row.read(HeroID);
  row.read(Rank);
  row.text(Name, "skin_name");
  row.read(DefenceKind);
  row.read(SpecialDrop);
}

std::vector<TableRow<SkinScript>> SkinScript::GET_LIST_FROM_HERO(int hero_id) {
  std::vector<TableRow<SkinScript>> skins;
  std::ranges::copy_if(GET_LIST(), std::back_inserter(skins),
                       [&](const TableRow<SkinScript>& skin) { return skin->HeroID == hero_id; });
  return skins;
}

std::string SkinScript::GetFace() const {
  const TableRow<StageUnitScript> hero = StageUnitScript::GET(HeroID);
  return hero ? hero->prefab + "_" + std::to_string(ID) : "";
}

std::string SkinScript::GetModelForUI() const { return GetFace() + "_ui"; }
std::string SkinScript::GetNameWithColor() const { return inRankColor(Rank, Name); }
