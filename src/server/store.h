// Records that the server keeps for good, each by a text of any kind.
#pragma once

#include <map>
#include <string>

#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/base/parallel.h"
#include "engine/data/json.h"
#include "engine/data/json_rescue.h"
#include "server/database.h"

template <class Record>
class Store final : Database::Shelf {
 public:
  // Older versions kept each record in a file of that folder. What lies there comes along when there is nothing yet.
  Store(Database& database, const std::string& name, const engine::Path& older)
      : Shelf(name), database_(database), folder_(older.parent_path()) {
    Transaction whole(database);
    const bool isKnown = database.read(*this, [this](const std::vector<Database::Row>& rows) { load(rows); });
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
    if (const Record* const old = find(key); old && engine::toJson(*old) == engine::toJson(record)) return;
    change(key, when, [&] { records_[key] = record; });
  }
  void erase(const std::string& key) {
    if (find(key)) change(key, Saving::Now, [&] { records_.erase(key); });
  }

 private:
  struct Entry {
    std::optional<std::string> key;
    Record record{};
    FIELDS(key, record)
  };

  std::optional<std::string> textOf(const std::string& key) const override {
    const Record* const record = find(key);
    return record ? std::optional(engine::toJson(*record)) : std::nullopt;
  }

  template <class Act>
  void change(const std::string& key, Saving when, const Act& act) {
    Transaction whole(database_);
    const Record* const old = find(key);
    database_.keep(*this, key, when, [this, key, before = old ? std::optional(*old) : std::nullopt] {
      if (before)
        records_[key] = *before;
      else
        records_.erase(key);
    });
    act();
    whole.commit();
  }

  void load(const std::vector<Database::Row>& rows) {
    std::vector<Record> read(rows.size());
    std::vector<engine::JsonError> errors(rows.size());
    engine::inParallel(int(rows.size()), [&](int i) {
      errors[std::size_t(i)] = engine::fromJson(rows[std::size_t(i)].text, read[std::size_t(i)]);
    });
    for (std::size_t i = 0; i < rows.size(); ++i) {
      const auto& [key, text] = rows[i];
      if (!errors[i]) {
        records_.emplace(key, std::move(read[i]));
        continue;
      }
      engine::guarded("setting a damaged record aside", [&] {
        engine::writeFile(folder_ / (name() + "-" + engine::contentHash(key) + ".damaged"), text);
      });
      rescue(name() + " " + key, errors[i], text, read[i]);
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

  Database& database_;
  const engine::Path folder_;
  std::map<std::string, Record> records_;
};
