// A data table: a text file with one row per line, loaded at every login. A row's class is also its table:
//
//   class SprayScript : public Table<SprayScript> {          // spray_script.h
//    public:
//     int ID = 0;
//     UIDefine::RANK Rank = UIDefine::NONE;
//     std::string ColorName;
//     void read(Cells& row);                                 // see cells.h
//   };
//
//   namespace { const TableFile<SprayScript> file("spray"); }  // spray_script.cpp
//
//   if (const TableRow<SprayScript> spray = SprayScript::GET(7)) ...
//
// A TableRow keeps its row alive, also after the next login has replaced the table. Rows don't change after loading;
// fields that other tables fill in while they are loaded, like the drops of a stage, are `mutable`.
//
// The key is the id in the first column. A table with another key derives from Table<ProductScript, std::string> and
// defines `std::string key() const`. Define `static void rowsRead()` to compute values from all rows: it is called
// after the last row, and may throw a TableError like `read`. A class that overloads GET needs `using Table::GET`.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "core/tables/cells.h"
#include "engine/base/ref.h"

template <class Script>
using TableRow = engine::SharedRef<const Script>;

struct TableRules {
  bool checksum = false;     // battles report its checksum to the server
  bool repeatedIds = false;  // if false, a second row with the same key makes the table fail to load
  bool shipped = false;      // a file beside the program, as the table is needed before the content is downloaded
  // The table can press buttons, so it always comes with the program: see engine/data/own_packages.h.
  bool acts = false;
};

// Maps keys to the index of their row.
template <class Key>
class TableIndex {
 public:
  bool add(const Key& key, std::size_t place);  // returns false if the key exists already
  int find(const Key& key) const;               // -1 if there is no such key
  void clear();

 private:
  std::unordered_map<Key, std::size_t> places_;
};
extern template class TableIndex<int>;
extern template class TableIndex<std::string>;

// The steps of loading that depend on the row's class.
struct TableSteps {
  void (*clear)();
  void (*addRow)(Cells& cells);
  void (*rowsRead)();
};
// Loads a table. On failure it logs the reason and the line, leaves the table empty and returns false.
bool loadTable(const std::string& name, const TableRules& rules, const TableSteps& steps);

template <class Script>
class TableFile;

template <class Script, class Key = int>
class Table {
 public:
  static const std::string& GET_SCRIPT_NAME() { return state().name; }
  static bool INIT() {
    state().loaded = false;
    return state().loaded = loadTable(state().name, state().rules, {clear, addRow, Script::rowsRead});
  }
  static bool IS_INIT() { return state().loaded; }
  // nullptr if there is no such row.
  static TableRow<Script> GET(const Key& key) {
    const int place = state().index.find(key);
    return place < 0 ? nullptr : state().rows[std::size_t(place)];
  }
  // All rows, in the order of the file.
  static const std::vector<TableRow<Script>>& GET_LIST() { return state().rows; }

  static void rowsRead() {}

 private:
  friend TableFile<Script>;

  struct State {
    std::string name;
    TableRules rules;
    bool loaded = false;
    std::vector<TableRow<Script>> rows;
    TableIndex<Key> index;
  };
  static State& state() {
    static State all;
    return all;
  }

  static void clear() {
    state().rows.clear();
    state().index.clear();
  }
  static void addRow(Cells& cells) {
    const auto row = std::make_shared<Script>();
    row->read(cells);
    if (cells.isLeftOut()) return;
    bool first;
    if constexpr (requires { row->key(); })
      first = state().index.add(row->key(), state().rows.size());
    else
      first = state().index.add(cells.id(), state().rows.size());
    if (!first && !state().rules.repeatedIds) throw TableError("its key is there already");
    state().rows.push_back(row);
  }
};

using TableLoader = bool (*)();
void registerTable(const std::string& name, TableLoader init);

// Defines a table's file name and rules. Each row class has one instance, in its .cpp.
template <class Script>
class TableFile {
 public:
  explicit TableFile(const char* name, TableRules rules = {}) {
    Script::state().name = name;
    Script::state().rules = rules;
    registerTable(name, Script::INIT);
  }
};
