// Gives a hero a whole build, an item and mods. The server takes it as it is, or not at all.
#pragma once

#include <array>
#include <vector>

#include "net/server_request.h"
#include "rules/levels.h"

struct HeroEquipBuild : ServerRequest<HeroEquipBuild> {
  using Mods = std::array<int, level::modSlots>;  // 0: that slot keeps what it has

  int item_id = 0;                       // what the hero has now
  std::vector<int> mod_id;               // by slot
  std::vector<int> used_item, used_mod;  // gone from the inventory
  int c_chip = 0, c_gold = 0;            // for the last copies of super mods, which stay
  FIELDS_WITH(HttpHandler, item_id, mod_id, used_item, used_mod, c_chip, c_gold)

  static void Request(int hero_id, int item, const Mods& mods, const Callback& callback);
  void Succeed() override;
};
