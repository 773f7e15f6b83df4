// Marks on things that the player has, by kind and id: what is new, and what is locked.
#pragma once

#include <array>

#include "data/records/record_data.h"

class RecordDataMarks : public RecordData {
 public:
  using Ids = std::vector<int>;
  using Thing = RecordTypes::Kind;

  bool mark(Thing thing, int id);    // returns false if the thing was already marked
  bool unmark(Thing thing, int id);  // returns false if the thing was not marked
  // Whether the thing is marked. Items and mods that the player no longer owns lose their mark.
  bool isMarked(Thing thing, int id);
  bool clean(Thing thing);  // removes the marks of items or mods no longer owned; returns whether there were any
  const Ids& marked(Thing thing) const { return data[std::size_t(thing)]; }

  void Save() override;

 protected:
  using RecordData::RecordData;

  void take(const std::vector<Ids>& lists);

 private:
  bool hasOldFiles() const override { return true; }
  void forget() override { data = {}; }
  engine::JsonError dataLoading(const std::string& text) override;

  std::array<Ids, RecordTypes::kindCount> data;
};

class RecordDataNew : public RecordDataMarks {
 public:
  RecordDataNew() : RecordDataMarks(New) {}

  // First removes the marks of items and mods no longer owned, because the lobby doesn't check this.
  void Save() override;

 private:
  void oldDataLoading(const FileData& all) override { take(all.newCheckList); }
};

class RecordDataLock : public RecordDataMarks {
 public:
  RecordDataLock() : RecordDataMarks(Lock) {}
};
