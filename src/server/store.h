// Records that the server keeps for good, each by a text of any kind.
#pragma once

#include <map>
#include <string>
#include <unordered_map>

#include "engine/base/bytes.h"
#include "engine/base/log.h"
#include "engine/base/parallel.h"
#include "engine/data/json.h"
#include "server/database.h"
#include "server/older_records.h"
#include "server/record_text.h"

template <class Record>
class Store {
 public:
  // Older versions kept each record in a file of that folder. What lies there comes along when there is nothing yet.
  Store(Database& database, const std::string& name, const engine::Path& older)
      : name_(name), database_(database), folder_(older.parent_path()) {
    Transaction whole(database);
    const bool isKnown = database.read(name, [this](const std::vector<Database::Row>& rows) { load(rows); });
    if (!isKnown && !isTakenOver(older)) takeOverRecords(older, [this](const Database::Row& row) { takeOver(row); });
    database.afterwards([older] { noteTakenOver(older); });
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
    const auto old = texts_.find(key);
    if (old == texts_.end())
      change(key, Kept{record, {hash, ""}}, std::move(text), when);
    else if (old->second.hash != hash)
      change(key, Kept{record, {hash, old->second.rest}}, withRest(std::move(text), old->second.rest, type()), when);
  }
  void erase(const std::string& key) {
    if (find(key)) change(key, std::nullopt, std::nullopt, Saving::Now);
  }

 private:
  struct Text {
    std::size_t hash = 0;  // of the record's own
    std::string rest;      // see record_text.h
  };
  struct Kept {
    Record record;
    Text text;
  };
  struct Loaded {
    Record record;
    RecordText text;
  };
  static const engine::Type& type() { return engine::typeOf<Record>(); }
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
    if (old != records_.end()) before = Kept{std::move(old->second), std::move(texts_[key])};
    if (next) {
      records_.insert_or_assign(key, std::move(next->record));
      texts_[key] = std::move(next->text);
    } else {
      records_.erase(key);
      texts_.erase(key);
    }
    return before;
  }

  static Loaded read(const std::string& text) {
    Loaded loaded{};
    loaded.text = readRecord(text, type(), &loaded.record);
    return loaded;
  }

  void load(const std::vector<Database::Row>& rows) {
    std::vector<Loaded> read(rows.size());
    engine::inParallel(int(rows.size()), [&](int i) { read[std::size_t(i)] = Store::read(rows[std::size_t(i)].text); });
    for (std::size_t i = 0; i < rows.size(); ++i) {
      const std::string& key = rows[i].key;
      if (!read[i].text.problem.empty()) {
        rescue(rows[i], std::move(read[i]), Saving::WithTheNext);
        continue;
      }
      records_.emplace(key, std::move(read[i].record));
      texts_.emplace(key, Text{hashOf(read[i].text.own), std::move(read[i].text.rest)});
    }
  }

  // Nobody looks there again, so a disk that refuses stops the start.
  void takeOver(const Database::Row& row) {
    Loaded loaded = read(row.text);
    if (loaded.text.problem.empty())
      keep(row.key, std::move(loaded), Saving::Now);
    else
      rescue(row, std::move(loaded), Saving::Now);
  }

  // Of a damaged text its copies may be whole. What can't be read of a record is left out.
  void rescue(const Database::Row& row, Loaded loaded, Saving when) {
    engine::logError("the server can't read all of " + name_ + " " + row.key + ": " + loaded.text.problem);
    if (!loaded.text.isReadable) {
      engine::guarded("setting a damaged record aside", [&] {
        engine::writeFile(folder_ / (name_ + "-" + engine::contentHash(row.key) + ".damaged"), row.text);
      });
      for (const std::string& earlier : database_.earlier({name_, row.key}))
        if (!loaded.text.isReadable) loaded = read(earlier);
      if (loaded.text.isReadable) engine::logWarning("a copy of it takes its place");
    }
    if (loaded.text.isReadable && loaded.text.own != engine::toJson(Record{})) keep(row.key, std::move(loaded), when);
  }

  void keep(const std::string& key, Loaded loaded, Saving when) {
    std::string text = withRest(loaded.text.own, loaded.text.rest, type());
    change(key, Kept{std::move(loaded.record), {hashOf(loaded.text.own), std::move(loaded.text.rest)}}, std::move(text),
           when);
  }

  const std::string name_;
  Database& database_;
  const engine::Path folder_;
  std::map<std::string, Record> records_;
  std::unordered_map<std::string, Text> texts_;  // what stands on the disk
};
