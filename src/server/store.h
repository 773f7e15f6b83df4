// Records that the server keeps for good, by a text of any kind, each in a file of its own. A record counts only once
// it is on the disk, and a file is replaced whole: a server that is killed at any moment has lost nothing it confirmed.
#pragma once

#include <map>
#include <string>

#include "engine/base/bytes.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/data/json.h"
#include "engine/data/json_rescue.h"

template <class Record>
class Store {
 public:
  // What can't be read of a file is left out, and the file is kept beside what was read.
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
    const std::string text = engine::readFile(file).value_or("");
    Entry entry{};
    const engine::JsonError error = engine::fromJson(text, entry);
    if (error) {
      engine::logError("the server can't read all of " + file.string() + ": " + error.text);
      engine::rescueJson(text, engine::typeOf<Entry>(), &entry);
      if (engine::toJson(entry.record) == engine::toJson(Record{})) entry.key.reset();  // nothing is left
    }
    if (entry.key) records_[*entry.key] = entry.record;
    if (error || !entry.key) engine::guarded("setting a damaged file aside", [&] { replace(file, text, entry); });
  }
  void replace(const engine::Path& file, const std::string& damaged, const Entry& entry) const {
    engine::writeFile(engine::Path(file) += ".damaged", damaged);
    if (entry.key) engine::writeFile(fileOf(*entry.key), engine::toJson(entry));
    if (!entry.key || fileOf(*entry.key) != file) engine::deleteFile(file);
  }

  engine::Path folder_;
  std::map<std::string, Record> records_;
};
