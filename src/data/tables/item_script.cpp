/*
 * Turns rows of the item table into ability values, texts and inventory lists. The array `stats`
 * ties an ability to its two columns, its field in Ability and its number format. Reading, adding
 * up and describing all walk this array, so they agree on the order and on the fields. rowsRead()
 * needs the complete table: it groups the ids by division into `divisions`, which GET_DIVISIONS()
 * then hands out and may reorder.
 */
#include "data/tables/item_script.h"

#include <array>

#include "core/assets/resources.h"
#include "core/tables/lang.h"
#include "core/tables/text_numbers.h"
#include "core/tables/written.h"
#include "data/player/ability_text.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/ranked.h"
#include "data/tables/stage_data_script.h"
#include "engine/base/format.h"
#include "engine/data/pictures.h"

using engine::format;

namespace {

const TableFile<ItemScript> file("item", {.checksum = true});
const TextNumber highestGrade("highestItemGrade", [] {
  int highest = 0;
  for (const TableRow<ItemScript>& item : ItemScript::GET_LIST()) highest = std::max(highest, item->Grade);
  return highest;
});

// Holds ids, not rows. rowsRead() fills it, and GET_DIVISIONS() sorts its lists in place.
std::array<std::vector<int>, ItemScript::DIVISION_MAX> divisions;

struct Stat {
  float ItemScript::* base;
  float ItemScript::* increment;
  float Ability::* sum;
  const char* title;
  const char* unit = "";
  const char* form = nullptr;  // of its numbers; nullptr: that of abilityNumber
  float most = 999.9f;
};

constexpr char percent[] = "%", twoDecimals[] = "N2";

// The abilities, in the order of the table's columns.
using Item = ItemScript;
// read() goes through this twice, first for the base values and then for the increases, so both
// groups of columns must have this order. Moving an entry without its two columns would put values
// into the wrong abilities.
constexpr Stat stats[] = {
    {&Item::Hp, &Item::HpValue, &Ability::Hp, "Hp", "", nullptr, 9999.9f},
    {&Item::Atk, &Item::AtkValue, &Ability::Atk, "Attack"},
    {&Item::Def, &Item::DefValue, &Ability::Def, "Defence"},
    {&Item::AtkSpeed, &Item::AtkSpeedValue, &Ability::AtkSpeed, "AttackSpeed"},
    {&Item::MoveSpeed, &Item::MoveSpeedValue, &Ability::MoveSpeed, "MoveSpeed"},
    {&Item::Critical, &Item::CriticalValue, &Ability::CriticalRate, "CriticalRate", percent, twoDecimals},
    {&Item::CriticalDamage, &Item::CriticalDamageValue, &Ability::CriticalDamage, "CriticalDamage", percent},
    {&Item::RandomDamage, &Item::RandomDamageValue, &Ability::RandomDamage, "AddDamage", percent},
    {&Item::RegenHp, &Item::RegenHpValue, &Ability::Regen, "CombatRegen", percent, twoDecimals},
    {&Item::BreakRegenHp, &Item::BreakRegenHpValue, &Ability::BreakRegen, "Regen", percent, twoDecimals},
};

// Returns "+100 (5)": the value at tech 0, and its increase with each tech.
std::string valueText(const Stat& stat, float base, float increment) {
  // Critical damage is stored as an extra share, but shown as a percentage of normal damage. A
  // base of 0.5 becomes (0.5 + 1) * 100 = 150, while an increase of 0.05 becomes 5, without the
  // added 1.
  const bool isFactor = stat.base == &Item::CriticalDamage;
  const auto number = [&stat](float value) {
    return (stat.form ? written(value, stat.form) : abilityNumber(value)) + stat.unit;
  };
  return format("+{0} ({1})", number(isFactor ? (base + 1) * 100 : base),
                number(isFactor ? increment * 100 : increment));
}

}  // namespace

void ItemScript::read(Cells& row) {
  row.read(ID, 0, 999);
  row.read(ImageID, 0, 999);
  row.text(name, "name");
  row.read(KindID, 0, 99);
  for (const Stat& stat : stats) row.read(this->*stat.base, 0, stat.most);
  for (const Stat& stat : stats) row.read(this->*stat.increment, 0, 999.9f);
  row.read(Rank);
  row.read(Grade, 0, 9);
  Drop.read(row);
  row.text(desc, "desc");
  // Kind 0 lies within the limits given above, but GetDivision() would turn it into -1, which
  // rowsRead() uses as an index.
  if (KindID < 1) throw TableError("an item without a kind");
}

// Groups the items by division. Each part of the inventory needs at least one.
void ItemScript::rowsRead() {
  // Emptied first, so that reading the table again doesn't list items twice.
  for (std::vector<int>& division : divisions) division.clear();
  for (const TableRow<ItemScript>& item : GET_LIST()) divisions[std::size_t(item->GetDivision())].push_back(item->ID);
  for (std::size_t i = 0; i < divisions.size(); ++i)
    if (divisions[i].empty()) throw TableError("no item for part " + std::to_string(i) + " of the inventory");
  StageDataScript::AddDrops(GET_LIST(), &StageDataScript::AddDropItem);
}

const std::vector<int>& ItemScript::GET_DIVISIONS(int division, bool sort) {
  // at() throws for a division outside 0 to 9. The caller gets a reference to the shared list, so
  // a later call with `sort` also changes the order that earlier callers see.
  std::vector<int>& ids = divisions.at(std::size_t(division));
  if (sort) sortByRank<ItemScript>(ids);
  return ids;
}

int ItemScript::GetDivision() const {
  // Kinds 1 to 9 go to divisions 0 to 8; kind 10 and higher share division 9.
  return KindID <= ItemKindScript::PUBLIC_ITEM_KIND_ID_MAX ? KindID - 1 : DIVISION_MAX - 1;
}

engine::Ref<engine::Sprite> ItemScript::GetImage() const {
  return Resources::Load<engine::Sprite>("item/item_" + std::to_string(ImageID));
}

std::string ItemScript::GetNameWithColor() const { return inRankColor(Rank, name); }
std::string ItemScript::GetDesc() const { return quotedDescription(Rank, desc, "ITEM_DESC_"); }

// Integer division pairs the grades of legendary items: 4 and 5 give 0, 6 and 7 give 1, 8 and 9
// give 2.
int ItemScript::GetItemEffectIndex() const { return Rank == UIDefine::LEGENDARY && Grade >= 4 ? Grade / 2 - 2 : -1; }

Ability ItemScript::GetAbility(int tech) const {
  Ability ability;
  // The increase is linear: base 100 with an increase of 5 gives 115 at tech 3.
  for (const Stat& stat : stats) ability.*stat.sum = this->*stat.base + float(tech) * this->*stat.increment;
  return ability;
}

std::string ItemScript::GetAbilityText(bool separation) const {
  std::string text;
  for (const Stat& stat : stats) {
    if (this->*stat.base <= 0) continue;
    // The line break precedes a line instead of following it, so skipped abilities leave no blank
    // lines and the text doesn't end with a break.
    if (!text.empty()) text += '\n';
    if (separation) text += "- ";
    text += Lang::MSG(stat.title) + " " + valueText(stat, this->*stat.base, this->*stat.increment);
  }
  return text;
}
