// What the server gives and takes.
#pragma once

#include "data/player/add_resource_data.h"

// Gained or paid at once. Heroes go into its list directly: AddHero is the client's, and tells the client's collection.
using Goods = AddResourceData;
inline Goods heroAsGoods(int id) {
  Goods goods;
  goods.hero = {id};
  return goods;
}
