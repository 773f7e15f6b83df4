#include "core/tables/tooltip_script.h"

#include "core/tables/lang.h"

namespace {
const TableFile<TooltipScript> file("tooltip", {.shipped = true});
}

void TooltipScript::read(Cells& row) {
  row.read(ID);
  row.read(sort);
  row.read(image);
}

std::string TooltipScript::text() const { return Lang::MSG("tooltip_desc_" + std::to_string(ID)); }

engine::OrderedMap<int, std::vector<TableRow<TooltipScript>>> TooltipScript::GetTooltipList(SORT sort) {
  engine::OrderedMap<int, std::vector<TableRow<TooltipScript>>> list;
  for (const TableRow<TooltipScript>& tip : GET_LIST())
    if (tip->sort == sort) list[tip->image].push_back(tip);
  return list;
}
