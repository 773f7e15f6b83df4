#include "heroes/inventory/piece.h"

#include "data/player/user_data.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/ranked.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_unit_script.h"
#include "heroes/hero/hero_texts.h"
#include "rewards/resource_cell.h"

namespace {

template <class Script>
TableRow<Script> rowOf(const Piece& piece, Piece::Kind kind) {
  return piece.kind == kind ? Script::GET(piece.id) : nullptr;
}
TableRow<ModScript> asMod(const Piece& piece) { return rowOf<ModScript>(piece, Piece::Kind::Mod); }
TableRow<ItemScript> asItem(const Piece& piece) { return rowOf<ItemScript>(piece, Piece::Kind::Item); }
TableRow<SprayScript> asSpray(const Piece& piece) { return rowOf<SprayScript>(piece, Piece::Kind::Spray); }
TableRow<StageUnitScript> asHero(const Piece& piece) { return rowOf<StageUnitScript>(piece, Piece::Kind::Hero); }

template <class Tell>
std::string ofModOrItem(const Piece& piece, const Tell& tell) {
  if (const TableRow<ModScript> mod = asMod(piece)) return tell(*mod);
  const TableRow<ItemScript> item = asItem(piece);
  return item ? tell(*item) : "";
}

}  // namespace

bool Piece::isKnown() const { return asMod(*this) || asItem(*this) || asSpray(*this) || asHero(*this); }
UIDefine::RANK Piece::rank() const { return rankOfResource(kind, id); }

int Piece::owned() const {
  const UserData& user = *UserData::Instance();
  int count = 0;
  if (kind == Kind::Mod) user.GetModCount(id, count);
  if (kind == Kind::Item) user.GetItemCount(id, count);
  if (kind == Kind::Spray) user.GetSprayCount(id, count);
  return count;
}

std::string Piece::name() const {
  if (const TableRow<StageUnitScript> hero = asHero(*this)) return hero->name;
  if (const TableRow<SprayScript> spray = asSpray(*this)) return spray->ColorName;
  return ofModOrItem(*this, [](const auto& row) { return row.GetName(); });
}

std::string Piece::nameWithColor() const { return kind == Kind::Hero ? name() : inRankColor(rank(), name()); }

std::string Piece::nameWithGrade() const {
  const std::string grade = getItemRankText(asItem(*this).get());
  return grade.empty() ? nameWithColor() : grade + " " + nameWithColor();
}

std::string Piece::effect() const {
  if (const TableRow<ModScript> mod = asMod(*this)) return mod->GetBuffStrings();
  const TableRow<ItemScript> item = asItem(*this);
  return item ? item->GetAbilityText(false) : "";
}

std::string Piece::quotedDescription() const {
  return ofModOrItem(*this, [](const auto& row) { return row.GetDesc(); });
}

std::string Piece::obtainPath() const {
  return ofModOrItem(*this, [](const auto& row) { return row.Drop.GetObtainPath(false); });
}
