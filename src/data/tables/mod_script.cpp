/*
 * Reads the mods, groups them for the inventory and decides which slots can take a super mod. An
 * ordinary mod belongs to the division of its first buff, so reading it depends on the table of
 * buffs. Super mods are kept apart in `supers`, whatever their buffs are. rowsRead() builds both
 * groups from the complete table; the getters return these shared lists and can sort them in
 * place.
 */
#include "data/tables/mod_script.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "core/tables/text_numbers.h"
#include "data/player/hero_data.h"
#include "data/tables/ranked.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/super_mods.h"
#include "engine/data/pictures.h"

namespace {

const TableFile<ModScript> file("mod", {.checksum = true});

const TextNumber techForSecond("techForSecondSuper", ModScript::techForSecondSuper);
const TextNumber gold("lastSuperGold", ModScript::lastSuperGold), chips("lastSuperChips", ModScript::lastSuperChips);

std::array<std::vector<int>, BuffScript::MAX> divisions;
std::vector<int> supers;

// An id without a row, as in an empty slot, counts as not super.
bool isSuper(int id) {
  const TableRow<ModScript> mod = ModScript::GET(id);
  return mod && mod->Rank == UIDefine::SUPER;
}

void sortIntoDivisions() {
  for (std::vector<int>& division : divisions) division.clear();
  supers.clear();
  // The rank is tested first, so GetDivision() is called only for ordinary mods; a super mod may
  // have no buff and thus no division to use as an index.
  for (const TableRow<ModScript>& mod : ModScript::GET_LIST())
    (mod->Rank == UIDefine::SUPER ? supers : divisions[mod->GetDivision()]).push_back(mod->ID);
}

}  // namespace

void ModScript::read(Cells& row) {
  row.read(ID, 100, 9999);
  row.read(ImageID, 100, 9999);
  row.text(name, "name");
  for (int& id : buff) row.read(id, 0, 9999);
  row.read(Rank);
  Drop.read(row);
  row.text(desc, "desc");

  if (Rank == UIDefine::SUPER || row.isAlone()) return;
  // This looks into the table of buffs, whose rows must be available by now; otherwise the mod is
  // rejected.
  const TableRow<BuffScript> first = GetBuff(0);
  if (!first) throw TableError("its first buff is missing");
  if (first->Division < BuffScript::NONE || first->Division >= BuffScript::MAX)
    throw TableError("its first buff puts it into no part of the inventory");
}

// Groups the mods by division. Each part of the inventory needs at least one.
void ModScript::rowsRead() {
  sortIntoDivisions();
  for (std::size_t i = 0; i < divisions.size(); ++i)
    if (divisions[i].empty()) throw TableError("no mod for part " + std::to_string(i) + " of the inventory");
  if (supers.empty()) throw TableError("no super mod");
  StageDataScript::AddDrops(GET_LIST(), &StageDataScript::AddDropMod);
}

const std::vector<int>& ModScript::GET_DIVISIONS(BuffScript::DIVISION division, bool sort) {
  std::vector<int>& ids = divisions.at(division);
  if (sort) sortByRank<ModScript>(ids);
  return ids;
}

const std::vector<int>& ModScript::GET_SUPERS(bool sort) {
  if (sort) sortByRank<ModScript>(supers);
  return supers;
}

// at() throws for a slot outside 0 to 2.
TableRow<BuffScript> ModScript::GetBuff(int slot) const { return BuffScript::GET(buff.at(std::size_t(slot))); }

BuffScript::DIVISION ModScript::GetDivision() const {
  const TableRow<BuffScript> first = GetBuff(0);
  return first ? first->Division : BuffScript::NONE;
}

std::string ModScript::GetBuffStrings() const {
  std::string text;
  for (int slot = 0; slot < BUFF_MAX; ++slot) {
    // The first empty slot after slot 0 ends the text: of the ids 12, 0, 7 only buff 12 is
    // described.
    if (slot > 0 && buff[std::size_t(slot)] == 0) break;
    if (slot > 0) text += '\n';
    if (const TableRow<BuffScript> script = GetBuff(slot)) text += script->BuffToString();
  }
  return text;
}

engine::Ref<engine::Sprite> ModScript::GetImage() const {
  return Resources::Load<engine::Sprite>("mod/mod_" + std::to_string(ImageID));
}

std::string ModScript::GetNameWithColor() const { return inRankColor(Rank, name); }
std::string ModScript::GetDesc() const { return quotedDescription(Rank, desc, "MOD_DESC_"); }

bool ModScript::IsEnableEquip(int rank, const HeroData& hero, int slot) {
  if (rank != UIDefine::SUPER) return true;
  // Counts the super mods in all slots of the hero, including the slot in question.
  const auto carried = std::ranges::count_if(hero.ModID, isSuper);
  if (carried < mostSuperMods(hero.Tech)) return true;
  // At the limit, a super mod can only replace another one, which leaves their number unchanged.
  // With a limit of 1 and a super mod in slot 2, slot 2 is allowed and slot 0 is not.
  return isSuper(hero.ModID.at(std::size_t(slot)));
}
