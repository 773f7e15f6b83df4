#include "data/tables/spray_script.h"

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "data/tables/ranked.h"
#include "data/tables/stage_data_script.h"
#include "engine/data/pictures.h"

namespace {
const TableFile<SprayScript> file("spray");
}

void SprayScript::read(Cells& row) {
  row.read(ID, 0, 99);
  row.read(Rank);
  std::string hex;
  row.read(hex, 8);
  if (const std::optional<engine::Color> color = engine::Color::parse("#" + hex))
    NewColor = *color;
  else
    row.report(hex, "NO COLOUR");
  row.text(ColorName, "ColorName");
  Drop.read(row);
}

void SprayScript::rowsRead() { StageDataScript::AddDrops(GET_LIST(), &StageDataScript::AddDropSpray); }

engine::Ref<engine::Sprite> SprayScript::GetRankIcon() const {
  const char* icon = Rank == UIDefine::RARE        ? "etc/icon_spray_rare"
                     : Rank == UIDefine::LEGENDARY ? "etc/icon_spray_legendary"
                                                   : "etc/icon_spray";
  return Resources::Load<engine::Sprite>(icon);
}

std::string SprayScript::GetNameWithColor() const {
  return "<color=#" + NewColor.toHex() + ">" + Lang::MSG("SPRAY") + "</color>";
}

std::string SprayScript::GetColorNameWithRankColor() const { return inRankColor(Rank, ColorName); }
