// Asks the server to strengthen a hero. So far no server answers: the callbacks never run.
#pragma once

#include "net/server_request.h"

struct HeroUpgrade : ServerRequest<HeroUpgrade> {
  int rank = 0, tech = 0;      // the hero's new ones
  int c_gold = 0, c_chip = 0;  // what it cost
  FIELDS_WITH(HttpHandler, rank, tech, c_gold, c_chip)

  static void Request(int hero_id, int new_rank, int new_tech, Callback callback);
};

// Beyond what an upgrade reaches. It may be in vain, and costs all the same.
struct HeroOverclock : ServerRequest<HeroOverclock> {
  int rank = 0, tech = 0;
  int c_gold = 0, c_chip = 0;
  FIELDS_WITH(HttpHandler, rank, tech, c_gold, c_chip)

  static void Request(int hero_id, int new_rank, int new_tech, Callback callback);
};

struct ModEquip : ServerRequest<ModEquip> {
  int mod_index = 0, mod_id = 0;  // the slot and what is in it now
  int mod_count = 0;              // left in the inventory
  int c_gold = 0, c_chip = 0;
  FIELDS_WITH(HttpHandler, mod_index, mod_id, mod_count, c_gold, c_chip)

  static void Request(int hero_id, int mod_index, int mod_id, Callback callback);
};

struct ItemEquip : ServerRequest<ItemEquip> {
  int item_id = 0;
  int item_count = 0;  // left in the inventory
  FIELDS_WITH(HttpHandler, item_id, item_count)

  static void Request(int hero_id, int item_id, Callback callback);
};
