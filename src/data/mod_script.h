// The mods that heroes carry. So far there is no table of them.
#pragma once

#include <string>

#include "core/table.h"
#include "core/ui_define.h"

class ModScript : public Table<ModScript> {
 public:
  int ID = 0;
  int ImageID = 0;
  std::string name;
  UIDefine::RANK Rank = UIDefine::NONE;

  std::string GetNameWithColor() const {
    return "<color='" + UIDefine::GET_RANK_COLOR_STRING(Rank) + "'>" + name + "</color>";
  }
};
