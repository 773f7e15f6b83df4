// Progress of the story scenes that battles show only once.
#pragma once

#include <array>

#include "data/records/record_data.h"

// Holds one number for each event in a fixed array, 0 until PlayEvent() sets and saves it. Both
// file formats end in take(), which copies what fits. It relies on forget() having zeroed the
// array before.
class RecordDataEvent : public RecordData {
 public:
  RecordDataEvent() : RecordData(Event) {}

  void PlayEvent(RecordTypes::EventRecordKind event, int value);
  int GetPlayEvent(RecordTypes::EventRecordKind event) const { return data.at(event); }

  void Save() override;

 private:
  bool hasOldFiles() const override { return true; }
  void forget() override { data = {}; }
  engine::JsonError dataLoading(const std::string& text) override;
  void oldDataLoading(const FileData& all) override { take(all.eventRecordList); }
  void take(const std::vector<int>& values);

  std::array<int, RecordTypes::KIND_MAX> data{};
};
