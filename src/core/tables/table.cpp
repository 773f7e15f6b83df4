#include "core/tables/table.h"

#include <algorithm>

#include "core/base/engine_extensions.h"
#include "core/tables/read_script.h"
#include "engine/base/budget.h"
#include "engine/base/log.h"
#include "engine/data/own_packages.h"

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

namespace {

std::string_view takeLine(std::string_view& text) {
  const std::string_view line = text.substr(0, text.find('\n'));
  text.remove_prefix(std::min(line.size() + 1, text.size()));
  return line;
}

}  // namespace

bool loadTable(const std::string& name, const TableRules& rules, const TableSteps& steps) {
  int lineNumber = 0;
  steps.clear();
  try {
    const std::string shipped = rules.shipped ? EngineExtensions::readStreamingFile(name + ".csv") : "";
    std::string_view text = rules.shipped ? shipped : ReadScript::readFile(name, rules.checksum);
    const std::optional<std::string> whole = rules.acts ? OwnPackages::text(name + ".csv") : std::nullopt;
    if (whole) text = *whole;
    Cells cells(name);
    for (int row = 0; !text.empty();) {
      ++lineNumber;
      const std::string_view line = takeLine(text);
      if (line.empty() || line == "\r") continue;
      if (row == int(budget::rows)) throw TableError("too many rows");
      cells.begin(line, row++);
      steps.addRow(cells);
    }
    lineNumber = 0;
    steps.rowsRead();
    return true;
  } catch (const std::exception& failure) {
    const std::string place = lineNumber ? ", line " + std::to_string(lineNumber) : "";
    logError("table " + name + place + ": " + failure.what());
    steps.clear();
    return false;
  }
}
