// Records by key, in memory and in a table of the database, where each is a JSON text. A record that can't be read, for
// example because a version of the game has changed a field's type, stays in the table unchanged: its key is taken, and
// `save` refuses to replace it.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/log.h"
#include "engine/base/parallel.h"
#include "engine/data/json.h"
#include "server/database.h"

template <class Record>
class Store {
 public:
  Store(Database& database, std::string table) : database_(database), table_(std::move(table)) {
    constexpr std::size_t portion = 512;  // so that the texts of many accounts aren't in memory at once
    std::vector<Database::Row> rows;
    database_.read(table_, [&](Database::Row row) {
      rows.push_back(std::move(row));
      if (rows.size() == portion) load(rows);
    });
    load(rows);
  }

  // Returns nullptr if there is no such record, or if it can't be read. The pointer is valid until the record is
  // erased.
  const Record* find(const std::string& key) const {
    const auto found = records_.find(key);
    return found == records_.end() ? nullptr : &found->second;
  }
  const std::map<std::string, Record>& all() const { return records_; }
  // Returns the texts of the records that can't be read, by key.
  const std::map<std::string, std::string>& unreadable() const { return unreadable_; }

  void save(const std::string& key, const Record& record) {
    if (unreadable_.contains(key)) throw DatabaseFailure(nameOf(key) + " can't be read, so nothing replaces it");
    database_.transact([&] {
      if (database_.write(table_, key, engine::toJson(record))) change(key, record);
    });
  }
  // Also erases a record that can't be read.
  void erase(const std::string& key) {
    const bool isUnreadable = unreadable_.contains(key);
    if (!find(key) && !isUnreadable) return;
    database_.transact([&] {
      database_.erase(table_, key);
      change(key, std::nullopt);
      if (isUnreadable) database_.protect(unreadable_), unreadable_.erase(key);
    });
  }

 private:
  std::string nameOf(const std::string& key) const { return "the record " + key + " in " + table_; }

  void change(std::string key, std::optional<Record> next) {
    std::optional<Record> before = replace(key, std::move(next));
    database_.whenUndone(
        [this, key = std::move(key), before = std::move(before)]() mutable { replace(key, std::move(before)); });
  }

  // Returns the former record.
  std::optional<Record> replace(const std::string& key, std::optional<Record> next) {
    std::optional<Record> before;
    if (const auto old = records_.find(key); old != records_.end()) before = std::move(old->second);
    if (next)
      records_.insert_or_assign(key, std::move(*next));
    else
      records_.erase(key);
    return before;
  }

  void load(std::vector<Database::Row>& rows) {
    std::vector<std::pair<Record, engine::JsonError>> read(rows.size());
    engine::inParallel(int(rows.size()), [&](int i) {
      auto& [record, error] = read[std::size_t(i)];
      error = engine::fromJson(rows[std::size_t(i)].record, record);
    });
    for (std::size_t i = 0; i < rows.size(); ++i)
      if (const auto& [record, error] = read[i]; error) {
        engine::logError(nameOf(rows[i].key) + " can't be read, and is kept as it is: " + error.text);
        unreadable_.emplace(std::move(rows[i].key), std::move(rows[i].record));
      } else {
        records_.emplace(std::move(rows[i].key), std::move(read[i].first));
      }
    rows.clear();
  }

  Database& database_;
  const std::string table_;
  std::map<std::string, Record> records_;
  std::map<std::string, std::string> unreadable_;
};
