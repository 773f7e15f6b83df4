// The inventory of mods. So far only how to ask it for a hero's slot.
#pragma once

#include <string>

class ModView {
 public:
  static std::string BuildInitData(int hero_id, int mod_index) {
    return std::to_string(hero_id) + "," + std::to_string(mod_index);
  }
};
