#include "heroes/hero/hero_upgrade_script.h"

#include <climits>
#include <cstdint>

namespace {

const TableFile<HeroUpgradeScript> file("hero_upgrade", {.checksum = true, .repeatedIds = true});

int priceOf(int HeroUpgradeScript::* goods, int level, int newLevel) {
  const auto& steps = HeroUpgradeScript::GET_LIST();
  std::int64_t sum = 0;
  for (; level < newLevel; ++level) {
    if (level < 0 || level >= int(steps.size())) return INT_MAX;
    sum += (*steps[std::size_t(level)]).*goods;
  }
  return int(std::min<std::int64_t>(sum, INT_MAX));
}

}  // namespace

void HeroUpgradeScript::read(Cells& row) {
  row.read(Gold, 0);
  row.read(Chip, 0);
}

int HeroUpgradeScript::GOODS_FOR_RANK(int rank, int newRank) {
  return priceOf(&HeroUpgradeScript::Gold, rank, newRank);
}
int HeroUpgradeScript::GOODS_FOR_TECH(int tech, int newTech) {
  return priceOf(&HeroUpgradeScript::Chip, tech, newTech);
}
