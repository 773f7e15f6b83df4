// Sprays: dyes for the clothes of heroes.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "core/ui/ui_define.h"
#include "data/tables/drop_data.h"

class SprayScript : public Table<SprayScript> {
 public:
  int ID = 0;
  UIDefine::RANK Rank = UIDefine::NONE;
  engine::Color NewColor;
  std::string ColorName;
  DropData Drop;

  engine::Ref<engine::Sprite> GetRankIcon() const;
  std::string GetNameWithColor() const;           // the word for "spray", in the spray's colour
  std::string GetColorNameWithRankColor() const;  // the name of the colour, in the rank's colour

  void read(Cells& row);
  static void rowsRead();
};
