// Goods: what the server adds to an account or takes from it.
#pragma once

#include "data/player/add_resource_data.h"

// The client's record for goods. Heroes must be added to its list directly, because its AddHero also changes the
// client's collection.
using Goods = AddResourceData;
inline Goods heroAsGoods(int id) {
  Goods goods;
  goods.hero = {id};
  return goods;
}
