/*
 * Loads the cards, links each one to its buffs and puts their numbers into its description. The
 * searches then go through the whole list, by sort or by buff.
 */
#include "data/tables/defence_buff_script.h"

#include "core/tables/text_numbers.h"
#include "engine/base/random.h"

namespace {

const TableFile<DefenceBuffScript> file("defence_buff", {.checksum = true});

}  // namespace

void DefenceBuffScript::read(Cells& row) {
  row.read(id, 0, 999);
  row.text(name, "name");
  row.text(desc, "desc");
  row.read(sort);
  row.read(point, 0, 99);
  row.read(target);
  row.read(type);
  for (TableRow<BuffScript>* buff : {&buff1, &buff2, &buff3}) {
    int buffId = 0;
    row.read(buffId, 0, 9999);
    // An id of 0 leaves this slot empty but the later ones are still read, so buff2 can be set
    // without buff1.
    if (buffId < 1) continue;
    *buff = BuffScript::GET(buffId);
    if (!*buff) row.report(std::to_string(buffId), "NO SUCH BUFF");
  }
  // Needs the buffs from the loop above. Signs and fractions are dropped: a Value of -12.5 gives
  // 12. The third number is the time of buff1 alone.
  const auto percent = [](const TableRow<BuffScript>& buff) { return buff ? int(std::abs(buff->Value)) : 0; };
  desc = withRowNumbers(desc, {percent(buff1), percent(buff2), buff1 ? int(buff1->Timer) : 0});
}

TableRow<DefenceBuffScript> DefenceBuffScript::GET_SORT_RANDOM(int sort, bool hasSomebodyFallen) {
  std::vector<TableRow<DefenceBuffScript>> cards;
  for (const TableRow<DefenceBuffScript>& card : GET_LIST())
    if (card->sort == sort && (card->target != LAST_DEATH || hasSomebodyFallen)) cards.push_back(card);
  return cards.empty() ? nullptr : cards[std::size_t(engine::randomInt(0, int(cards.size())))];
}

// If several cards contain the buff, the first in the list is returned.
TableRow<DefenceBuffScript> DefenceBuffScript::GET_DEFENCE_BUFF(int buff_id) {
  for (const TableRow<DefenceBuffScript>& card : GET_LIST())
    for (const TableRow<BuffScript>* buff : {&card->buff1, &card->buff2, &card->buff3})
      if (*buff && (*buff)->ID == buff_id) return card;
  return nullptr;
}
