// Records that are stored by a text as key, such as a nickname.
#pragma once

#include "data/records/record_data.h"
#include "engine/base/ordered_map.h"

// Keeps records in an ordered map, keyed by the member that the template argument points to, and
// writes the whole map as one JSON array whenever set() or remove() changes it. Loading takes the
// key from the record itself again. Of two records with the same key, the later one replaces the
// earlier.
template <class Record, std::string Record::* key>
class RecordDataByKey : public RecordData {
 public:
  // nullptr if there is no such record.
  const Record* find(const std::string& name) const { return data.find(name); }
  void set(const Record& record) {
    data[record.*key] = record;
    Save();
  }
  void remove(const std::string& name) {
    if (data.erase(name)) Save();
  }

  void Save() override {
    std::vector<Record> all;
    for (const auto& [name, record] : data) all.push_back(record);
    RecordData::Save(path, engine::toJson(all));
  }

 protected:
  using RecordData::RecordData;

 private:
  std::string fileName() const override { return getFileName(1, kind); }
  void forget() override { data.clear(); }
  engine::JsonError dataLoading(const std::string& text) override {
    std::vector<Record> all;
    engine::JsonError error = engine::fromJson(text, all);
    // Runs even after an error, so whatever fromJson() has left in the vector is kept.
    for (const Record& record : all) data[record.*key] = record;
    return error;
  }

  engine::OrderedMap<std::string, Record> data;
};
