#include "community/support/faq_script.h"

#include <set>

#include "core/tables/lang.h"
#include "core/tables/missing_text.h"

namespace {
const TableFile<FAQScript> file("faq");
}

void FAQScript::read(Cells& row) {
  row.read(id, 1);
  row.read(kind, 1);
  const TextsMayBeMissing onlyTheFirstOfAKindNamesIt;
  kind_name = Lang::SCRIPT_MSG(GET_SCRIPT_NAME(), "kind_name", id);
  row.text(title, "title");
  row.text(description, "description");
}

std::vector<std::string> FAQScript::GET_KIND_NAMES() {
  std::vector<std::string> names;
  std::set<int> kinds;
  for (const TableRow<FAQScript>& question : GET_LIST())
    if (kinds.insert(question->kind).second) names.push_back(question->kind_name);
  return names;
}
