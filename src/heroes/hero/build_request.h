// Equips a hero with a whole build, an item and mods. The server accepts all of it or nothing.
#pragma once

#include <array>
#include <vector>

#include "net/server_request.h"
#include "rules/levels.h"

struct HeroEquipBuild : ServerRequest<HeroEquipBuild> {
  using Mods = std::array<int, level::modSlots>;  // ids by slot; 0: the slot stays as it is

  int item_id = 0;                       // the hero's item afterwards
  std::vector<int> mod_id;               // the hero's mods afterwards, by slot
  std::vector<int> used_item, used_mod;  // taken from the inventory
  int c_chip = 0, c_gold = 0;  // price for copies of the player's last super mods, which stay in the inventory
  FIELDS_WITH(HttpHandler, item_id, mod_id, used_item, used_mod, c_chip, c_gold)

  static void Request(int hero_id, int item, const Mods& mods, const Callback& callback);
  void Succeed() override;
};
