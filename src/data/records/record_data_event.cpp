/*
 * Reads and writes the event values as a plain JSON array, in which the position is the event's
 * number.
 */
#include "data/records/record_data_event.h"

#include <algorithm>

using namespace engine;

void RecordDataEvent::PlayEvent(RecordTypes::EventRecordKind event, int value) {
  data.at(event) = value;
  Save();
}

void RecordDataEvent::Save() { RecordData::Save(path, toJson(data)); }

JsonError RecordDataEvent::dataLoading(const std::string& text) {
  std::vector<int> values;
  JsonError error = fromJson(text, values);
  if (!error) take(values);
  return error;
}

void RecordDataEvent::take(const std::vector<int>& values) {
  // The file's list may have another length: three values fill three slots, and the rest stay 0.
  std::copy_n(values.begin(), std::min(values.size(), data.size()), data.begin());
}
