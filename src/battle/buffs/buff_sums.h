// What a unit carries of each kind of buff. Every hit asks some thirty times, so it is kept until a list changes.
#pragma once

#include <array>
#include <bitset>

#include "battle/buffs/ibuff.h"

class BuffSums {
 public:
  float value(Unit::BUFF_KIND kind) const { return has(kind) ? values[std::size_t(kind)] : 0; }
  bool has(Unit::BUFF_KIND kind) const { return isKind(kind) && present[std::size_t(kind)]; }

  // Always from the start and in the order of the lists, so that the last digit doesn't depend on what came and went.
  void recount(Unit::BUFF_KIND kind, const Buffs& active, const Buffs& passive);

 private:
  static constexpr std::size_t kinds = engine::enumNamesBelow<Unit::BUFF_KIND>;
  static bool isKind(Unit::BUFF_KIND kind) { return std::size_t(kind) < kinds; }

  std::bitset<kinds> present;  // a unit carries few of them: for the others this is all that is read
  std::array<float, kinds> values{};
};
