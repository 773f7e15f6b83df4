#include "core/tables/table.h"

#include "core/base/engine_extensions.h"
#include "core/tables/read_script.h"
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

bool loadTable(const std::string& name, const TableRules& rules, const TableSteps& steps) {
  Cells cells(name);
  steps.clear();
  try {
    const std::string shipped = rules.shipped ? EngineExtensions::readStreamingFile(name + ".csv") : "";
    std::string_view text = rules.shipped ? shipped : ReadScript::readFile(name, rules.checksum);
    const std::optional<std::string> whole = rules.acts ? OwnPackages::text(name + ".csv") : std::nullopt;
    if (whole) text = *whole;
    while (cells.nextRow(text)) steps.addRow(cells);
    steps.rowsRead();
    return true;
  } catch (const std::exception& failure) {
    const std::string place = cells.line() ? ", line " + std::to_string(cells.line()) : "";
    logError("table " + name + place + ": " + failure.what());
    steps.clear();
    return false;
  }
}
