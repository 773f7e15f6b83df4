// The colours that heroes wear. So far there is no table of them.
#pragma once

#include <string>

#include "core/table.h"
#include "core/ui_define.h"

class SprayScript : public Table<SprayScript> {
 public:
  int ID = 0;
  UIDefine::RANK Rank = UIDefine::NONE;
  engine::Color NewColor;

  // The path of its picture.
  std::string GetRankIcon() const {
    return Rank == UIDefine::RARE        ? "etc/icon_spray_rare"
           : Rank == UIDefine::LEGENDARY ? "etc/icon_spray_legendary"
                                         : "etc/icon_spray";
  }
};
