/*
 * Keeps the history of received things twice: as parsed entries for reading, and as the JSON text
 * that goes to the file. New, loaded and older entries pass through keep(), which holds both lists
 * in step and within the limit. Saving joins the ready texts, so nothing is serialised again.
 */
#include "data/records/record_data_get_info.h"

#include <sstream>

#include "core/base/file_in_output.h"
#include "core/base/logger.h"
#include "engine/base/bytes.h"

using namespace engine;

namespace {

// An entry's text in the file: JSON within a JSON string.
std::string toLine(const RecordTypes::GetInfo& getInfo) { return toJson(toJson(getInfo, {.names = true})); }

}  // namespace

void RecordDataGetInfo::Add(const RecordTypes::GetInfo& getInfo) { keep(getInfo, toLine(getInfo)); }

void RecordDataGetInfo::load() {
  RecordData::load();
  // Must follow the base class's load(), which sets the path and empties the lists. These entries
  // then land behind the older ones.
  FileInOutput::read(path + ".newer", [this](const std::string& text) {
    takeOverNewer(text);
    return JsonError();
  });
}

// Earlier versions wrote the latest entries to a second file, below a checksum of the first one. Once these entries
// are saved, the checksum no longer fits, so they aren't read again.
void RecordDataGetInfo::takeOverNewer(const std::string& text) {
  const std::string first = readFile(FileInOutput::pathForDocumentsFile(path)).value_or("");
  std::istringstream lines(text);
  std::string line;
  // If the first file is missing or empty, there is nothing to compare, and the entries are taken
  // whatever the checksum says.
  if (!std::getline(lines, line) || (!first.empty() && line != std::to_string(crc32(first)))) return;
  while (std::getline(lines, line)) {
    std::string entry;
    RecordTypes::GetInfo getInfo;
    if (!fromJson(line, entry) && !fromJson(entry, getInfo)) keep(getInfo, line);
  }
  Save();
}

void RecordDataGetInfo::Save() {
  // The texts are already quoted JSON strings, so they only need commas between them. Unreadable
  // entries come first, wherever they stood before.
  std::string all = "[";
  for (const auto* const lines : {&unreadable, &toJsonData})
    for (const std::string& line : *lines) all.append(all.size() > 1 ? "," : "").append(line);
  RecordData::Save(path, all + "]");
}

void RecordDataGetInfo::forget() {
  data.clear();
  toJsonData.clear();
  unreadable.clear();
}

JsonError RecordDataGetInfo::dataLoading(const std::string& text) {
  std::vector<std::string> entries;
  if (JsonError error = fromJson(text, entries)) return error;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    RecordTypes::GetInfo getInfo;
    if (const JsonError error = fromJson(entries[i], getInfo)) {
      Logger::Warning("{0}, entry {1}: {2}", fileName(), int(i), error.text);
      // Parsing the outer array removed the quotes and escapes; toJson() puts them back. The entry
      // is only set aside, so one bad entry doesn't make the whole load fail.
      unreadable.push_back(toJson(entries[i]));
    } else {
      keep(getInfo, toJson(entries[i]));
    }
  }
  return {};
}

void RecordDataGetInfo::oldDataLoading(const FileData& all) {
  for (const RecordTypes::GetInfo& getInfo : all.getInfoList) keep(getInfo, toLine(getInfo));
}

void RecordDataGetInfo::keep(const RecordTypes::GetInfo& getInfo, std::string text) {
  // Index i means the same entry in both lists, so both lose their first element. A file with 1001
  // readable entries thus loses its oldest two.
  if (data.size() >= DATA_LIMIT) {
    data.erase(data.begin());
    toJsonData.erase(toJsonData.begin());
  }
  data.push_back(getInfo);
  toJsonData.push_back(std::move(text));
}
