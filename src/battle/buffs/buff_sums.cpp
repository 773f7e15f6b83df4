#include "battle/buffs/buff_sums.h"

void BuffSums::recount(Unit::BUFF_KIND kind, const Buffs& active, const Buffs& passive) {
  if (!isKind(kind)) return;
  Sum sum;
  for (const Buffs* list : {&active, &passive})
    for (const BuffPtr& buff : *list)
      if (buff->Script->Kind == kind) sum = {sum.value + buff->Script->Value, true};
  sums[std::size_t(kind)] = sum;
}
