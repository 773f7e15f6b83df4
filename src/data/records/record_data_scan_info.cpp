/*
 * Converts a hero's equipment to the compact form that is stored, and builds the keys for finding
 * it.
 */
#include "data/records/record_data_scan_info.h"

#include <algorithm>

#include "core/base/id_list.h"
#include "data/player/hero_data.h"
#include "data/tables/item_script.h"

ScanHeroData::ScanHeroData(int hero, int item, const std::array<int, 5>& mods)
    : id(hero),
      i(item),
      m0(std::int16_t(mods[0])),
      m1(std::int16_t(mods[1])),
      m2(std::int16_t(mods[2])),
      m3(std::int16_t(mods[3])),
      m4(std::int16_t(mods[4])) {}

// A hero without an item gets 0.
ScanHeroData::ScanHeroData(const HeroData& hero) : ScanHeroData(hero.ID(), hero.Item ? hero.Item->ID : 0, hero.ModID) {}

std::string RecordDataScanInfo::keyOf(std::vector<int> heroes) {
  // Sorts its own copy, so 7, 3 and 3, 7 lead to the same key.
  std::ranges::sort(heroes);
  return joinIds(heroes);
}
