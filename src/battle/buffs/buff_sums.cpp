/*
 * Adds up one kind of buff over both lists and notes its presence apart from the sum, since values
 * of 5 and -5 give 0 though both are carried.
 */
#include "battle/buffs/buff_sums.h"

void BuffSums::recount(Unit::BUFF_KIND kind, const Buffs& active, const Buffs& passive) {
  if (!isKind(kind)) return;
  float sum = 0;
  bool isCarried = false;
  for (const Buffs* list : {&active, &passive})
    for (const BuffPtr& buff : *list)
      if (buff->Script->Kind == kind) {
        sum += buff->Script->Value;
        isCarried = true;
      }
  values[std::size_t(kind)] = sum;
  present[std::size_t(kind)] = isCarried;
}
