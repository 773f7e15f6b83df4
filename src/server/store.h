// Records that the server keeps for good, by a text of any kind, each in a file of its own. A record counts only once
// it is on the disk, and a file is replaced whole: a server that is killed at any moment has lost nothing it confirmed.
#pragma once

#include <map>
#include <string>

#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/data/json.h"

template <class Record>
class Store {
 public:
  // A file that can't be read is set aside.
  explicit Store(engine::Path folder) : folder_(std::move(folder)) {
    for (const std::string& name : engine::listFiles(folder_, "*.json")) load(folder_ / name);
  }

  // None when there is no such record.
  const Record* find(const std::string& key) const {
    const auto found = records_.find(key);
    return found == records_.end() ? nullptr : &found->second;
  }
  const std::map<std::string, Record>& all() const { return records_; }

  // Throws when the disk refuses; then the old record stands.
  void save(const std::string& key, const Record& record) {
    if (const Record* const old = find(key); old && engine::toJson(*old) == engine::toJson(record)) return;
    engine::writeFile(fileOf(key), engine::toJson(Entry{key, record}));
    records_[key] = record;
  }
  void erase(const std::string& key) {
    engine::deleteFile(fileOf(key));
    records_.erase(key);
  }

 private:
  struct Entry {
    std::optional<std::string> key;
    Record record;
    FIELDS(key, record)
  };

  // Keys come from players, and must not choose a path.
  engine::Path fileOf(const std::string& key) const { return folder_ / (engine::contentHash(key) + ".json"); }

  void load(const engine::Path& file) {
    Entry entry{};
    if (!engine::fromJson(engine::readFile(file).value_or(""), entry) && entry.key) {
      records_[*entry.key] = std::move(entry.record);
      return;
    }
    engine::logError("the server can't read " + file.string());
    std::filesystem::rename(file, engine::Path(file) += ".damaged");
  }

  engine::Path folder_;
  std::map<std::string, Record> records_;
};
