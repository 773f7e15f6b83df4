// Records that the server keeps for good, each by a text of any kind.
#pragma once

#include <map>
#include <string>
#include <unordered_map>

#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/base/parallel.h"
#include "engine/data/json.h"
#include "engine/data/json_rescue.h"
#include "server/database.h"

template <class Record>
class Store {
 public:
  // Older versions kept each record in a file of that folder. What lies there comes along when there is nothing yet.
  Store(Database& database, const std::string& name, const engine::Path& older)
      : name_(name), database_(database), folder_(older.parent_path()) {
    Transaction whole(database);
    const bool isKnown = database.read(name, [this](const std::vector<Database::Row>& rows) { load(rows); });
    if (!isKnown) takeOver(older);
    whole.commit();
  }

  // None when there is no such record.
  const Record* find(const std::string& key) const {
    const auto found = records_.find(key);
    return found == records_.end() ? nullptr : &found->second;
  }
  const std::map<std::string, Record>& all() const { return records_; }

  // Throws when the disk refuses, if it is to be kept now; then the old record stands.
  void save(const std::string& key, const Record& record, Saving when = Saving::Now) {
    std::string text = engine::toJson(record);
    const std::size_t hash = hashOf(text);
    if (const auto old = hashes_.find(key); old == hashes_.end() || old->second != hash)
      change(key, Kept{record, hash}, std::move(text), when);
  }
  void erase(const std::string& key) {
    if (find(key)) change(key, std::nullopt, std::nullopt, Saving::Now);
  }

 private:
  struct Entry {
    std::optional<std::string> key;
    Record record{};
    FIELDS(key, record)
  };

  struct Kept {
    Record record;
    std::size_t hash;
  };
  static std::size_t hashOf(const std::string& text) { return std::hash<std::string>()(text); }

  // The key may lie in the record that goes. No text, no record.
  void change(std::string key, std::optional<Kept> next, std::optional<std::string> text, Saving when) {
    Transaction whole(database_);
    std::optional<Kept> before = exchange(key, std::move(next));
    database_.keep({name_, key}, std::move(text), when,
                   [this, key, before = std::move(before)]() mutable { exchange(key, std::move(before)); });
    whole.commit();
  }

  // What was there. References to a record hold for as long as there is one.
  std::optional<Kept> exchange(const std::string& key, std::optional<Kept> next) {
    std::optional<Kept> before;
    const auto old = records_.find(key);
    if (old != records_.end()) before = Kept{std::move(old->second), hashes_[key]};
    if (next) {
      records_.insert_or_assign(key, std::move(next->record));
      hashes_[key] = next->hash;
    } else {
      records_.erase(key);
      hashes_.erase(key);
    }
    return before;
  }

  void load(const std::vector<Database::Row>& rows) {
    std::vector<Record> read(rows.size());
    std::vector<engine::JsonError> errors(rows.size());
    std::vector<std::size_t> hashes(rows.size());
    engine::inParallel(int(rows.size()), [&](int number) {
      const std::size_t i = std::size_t(number);
      errors[i] = engine::fromJson(rows[i].text, read[i]);
      hashes[i] = hashOf(engine::toJson(read[i]));  // an older version's text may lack something
    });
    for (std::size_t i = 0; i < rows.size(); ++i) {
      const auto& [key, text] = rows[i];
      if (!errors[i]) {
        records_.emplace(key, std::move(read[i]));
        hashes_.emplace(key, hashes[i]);
        continue;
      }
      engine::guarded("setting a damaged record aside", [&] {
        engine::writeFile(folder_ / (name_ + "-" + engine::contentHash(key) + ".damaged"), text);
      });
      rescue(name_ + " " + key, errors[i], text, read[i]);
      if (!isEmpty(read[i])) save(key, read[i], Saving::WithTheNext);
    }
  }

  void takeOver(const engine::Path& older) {
    for (const std::string& file : engine::listFiles(older, "*.json"))
      engine::guarded("taking over " + (older / file).string(), [&] {
        const std::string text = engine::readFile(older / file).value_or("");
        Entry entry;
        const engine::JsonError error = engine::fromJson(text, entry);
        if (error) rescue((older / file).string(), error, text, entry);
        if (entry.key && !(error && isEmpty(entry.record))) save(*entry.key, entry.record);
      });
  }

  // What can't be read of a record is left out.
  template <class Value>
  static void rescue(const std::string& name, const engine::JsonError& error, const std::string& text, Value& value) {
    engine::logError("the server can't read all of " + name + ": " + error.text);
    engine::rescueJson(text, engine::typeOf<Value>(), &value);
  }
  static bool isEmpty(const Record& record) { return engine::toJson(record) == engine::toJson(Record{}); }

  const std::string name_;
  Database& database_;
  const engine::Path folder_;
  std::map<std::string, Record> records_;
  std::unordered_map<std::string, std::size_t> hashes_;  // of their texts
};
