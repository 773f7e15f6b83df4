/*
 * Reads the phrases, selects those for a chat in table order, and checks ids that arrive as text.
 */
#include "data/tables/macro_script.h"

#include <algorithm>

#include "engine/base/number.h"
#include "net/http_handler.h"

namespace {
const TableFile<MacroScript> file("macro");
}

void MacroScript::read(Cells& row) {
  row.read(id);
  row.read(kind);
  row.text(name, "name");
  row.text(desc, "desc");
}

std::vector<TableRow<MacroScript>> MacroScript::GET_LIST(Kind kind) {
  std::vector<TableRow<MacroScript>> phrases;
  std::ranges::copy_if(GET_LIST(), std::back_inserter(phrases),
                       [&](const auto& phrase) { return phrase->kind == Public || phrase->kind == kind; });
  return phrases;
}

int MacroScript::sentId(const std::string& msg) {
  const std::optional<int> id = engine::parseInt(msg);
  // The order matters: `id` is empty if the text isn't a number, and must not be dereferenced
  // then.
  expect(id && GET(*id), "no such phrase");
  return *id;
}
