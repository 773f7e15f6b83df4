// The colours that heroes wear.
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
  std::string GetNameWithColor() const;           // the word for a spray, in its own colour
  std::string GetColorNameWithRankColor() const;  // the colour's name

  void read(Cells& row);
  static void rowsRead();
};
