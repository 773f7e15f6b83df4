#include "community/book/review_macro_script.h"

namespace {
const TableFile<ReviewMacroScript> file("review_macro");
}

void ReviewMacroScript::read(Cells& row) {
  row.read(id);
  row.read(kind);
  row.read(macro_kind);
  row.text(desc, "desc");
}

std::vector<std::string> ReviewMacroScript::GET_DESC_LIST(Kind kind, MacroKind macro_kind) {
  std::vector<std::string> phrases;
  for (const TableRow<ReviewMacroScript>& phrase : GET_LIST())
    if (phrase->kind == kind && phrase->macro_kind == macro_kind) phrases.push_back(phrase->desc);
  return phrases;
}
