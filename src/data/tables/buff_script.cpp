/*
 * Loads the buffs and answers questions about them. BuffString's row for the kind supplies the
 * wording, and the position of the kind within Unit::BUFF_KIND decides the class of a passive
 * buff.
 */
#include "data/tables/buff_script.h"

#include "data/tables/buff_kind.h"
#include "data/tables/buff_string.h"

namespace {

const TableFile<BuffScript> file("buff", {.checksum = true});

using Kind = Unit::BUFF_KIND;
// Both ends count. The result depends on the order of the enumerators, so a kind inserted between
// two ends joins that range.
bool isBetween(Kind kind, Kind first, Kind last) { return first <= kind && kind <= last; }

}  // namespace

void BuffScript::read(Cells& row) {
  row.read(ID, 0, 9999);
  row.read(Sort);
  row.read(Kind);
  row.read(Division);
  row.read(Value);
  row.read(Value2);
  row.read(Timer, 0);
  row.read(Position);
  row.read(Effect1, 32);
  row.read(Effect2, 32);
  row.read(EffectLoop, 0);
}

std::vector<int> BuffScript::GET_KEY_ALL() {
  std::vector<int> ids;
  for (const TableRow<BuffScript>& buff : GET_LIST()) ids.push_back(buff->ID);
  return ids;
}

// For BUFF_HP_UNDER_GET the text contains that of a second buff, which comes from another call of
// this method.
std::string BuffScript::BuffToString() const {
  const TableRow<BuffString> words = BuffString::GET(int(Kind));
  return words ? words->BuffToString(Value, Timer, Value2) : "";
}

bool BuffScript::IsPassiveDelBuff() const {
  return isBetween(Kind, Kind::BUFF_HISTORY_PASSIVE_DEL, Kind::BUFF_LITERATURE_PASSIVE_DEL);
}

bool BuffScript::IsExceptionPassiveBuff() const {
  return isBetween(Kind, Kind::BUFF_INCREASE_ATK, Kind::BUFF_GET_MOVE_SPEED_TEAM_MELEE) ||
         isBetween(Kind, Kind::BUFF_GET_ATK_DOWN_HP, Kind::BUFF_GET_MOVE_SPEED_DOWN_HP);
}
