#include "core/tables/table.h"

#include "core/base/engine_extensions.h"
#include "core/tables/read_script.h"
#include "engine/base/budget.h"
#include "engine/base/log.h"

using namespace engine;

template <class Key>
bool TableIndex<Key>::add(const Key& key, std::size_t place) {
  return places_.try_emplace(key, place).second;
}
template <class Key>
int TableIndex<Key>::find(const Key& key) const {
  const auto place = places_.find(key);
  return place == places_.end() ? -1 : int(place->second);
}
template <class Key>
void TableIndex<Key>::clear() {
  places_.clear();
}
template class TableIndex<int>;
template class TableIndex<std::string>;

bool loadTable(const std::string& name, const TableRules& rules, const TableSteps& steps) {
  int lineNumber = 0;
  steps.clear();
  try {
    const std::string shipped = rules.shipped ? EngineExtensions::readStreamingFile(name + ".csv") : "";
    std::string_view text = rules.shipped ? shipped : ReadScript::readFile(name, rules.checksum);
    Cells cells(name, rules.shipped ? Cells::Shipped : Cells::FromServer);
    for (int row = 0; !text.empty();) {
      ++lineNumber;
      const std::string_view line = text.substr(0, text.find('\n'));
      text.remove_prefix(std::min(line.size() + 1, text.size()));
      if (line.empty()) continue;
      if (row == int(budget::rows)) throw TableError("too many rows");
      cells.begin(line, row++);
      steps.addRow(cells);
    }
    lineNumber = 0;
    if (!cells.missing().empty())
      logWarning("table " + name + ": column " + cells.missing() + " is missing; its fields keep their defaults");
    steps.rowsRead();
    return true;
  } catch (const std::exception& failure) {
    const std::string place = lineNumber ? ", line " + std::to_string(lineNumber) : "";
    logError("table " + name + place + ": " + failure.what());
    steps.clear();
    return false;
  }
}
