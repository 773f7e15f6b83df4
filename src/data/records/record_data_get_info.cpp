#include "data/records/record_data_get_info.h"

#include <fstream>
#include <sstream>

#include "core/base/file_in_output.h"
#include "core/base/logger.h"
#include "engine/base/bytes.h"
#include "engine/base/log.h"

using namespace engine;

namespace {

// An entry's text in the file: JSON within a JSON string.
std::string toLine(const RecordTypes::GetInfo& getInfo) { return toJson(toJson(getInfo, {.names = true})); }

std::string nameOfText(const std::string& saved) { return std::to_string(crc32(saved)); }

// Whether the text for the second file has entries. Each entry follows a line feed, so that an incomplete one doesn't
// damage the next.
bool hasEntries(const std::string& unwritten) { return unwritten.find('\n') != unwritten.npos; }
bool startsNewFile(const std::string& unwritten) { return !unwritten.empty() && unwritten.front() != '\n'; }

// Deletes an outdated second file. If this fails, the file is ignored later, as its first line is the checksum of an
// older first file.
bool deleteOlder(const Path& file) {
  return guarded("deleting " + file.filename().string(), [&] { deleteFile(file); });
}

// Appends all of the text, or nothing.
bool append(const Path& file, const std::string& text) {
  if (startsNewFile(text) && !deleteOlder(file)) return false;
  std::error_code missing;
  const std::uintmax_t size = std::filesystem::file_size(file, missing);
  if (std::ofstream(file, std::ios::binary | std::ios::app) << text << std::flush) return true;
  std::filesystem::resize_file(file, missing ? 0 : size, missing);
  return false;
}

}  // namespace

void RecordDataGetInfo::Add(const RecordTypes::GetInfo& getInfo) {
  const std::string line = toLine(getInfo);
  keep(getInfo, line);
  if (path.empty()) return;
  unwritten += "\n" + line;
  if (append(FileInOutput::pathForDocumentsFile(newerPath()), unwritten)) return unwritten.clear();
  Logger::Error("{0}: can't be written", newerPath());
}

void RecordDataGetInfo::load() {
  const std::string before = path;
  if (!path.empty() && hasEntries(unwritten) && append(FileInOutput::pathForDocumentsFile(newerPath()), unwritten))
    unwritten.clear();
  RecordData::load();
  if (path != before) unwritten.clear();
  const std::string saved = Load(path);
  if (loadNewer(saved)) return Save();  // if this fails, new entries still go to the second file
  deleteOlder(FileInOutput::pathForDocumentsFile(newerPath()));
  unwritten = nameOfText(saved);
}

void RecordDataGetInfo::Save() {
  std::string all = "[";
  for (const std::string& line : toJsonData) all.append(all.size() > 1 ? "," : "").append(line);
  all += "]";
  if (path.empty() || !RecordData::Save(path, all)) return;
  deleteOlder(FileInOutput::pathForDocumentsFile(newerPath()));
  unwritten = nameOfText(all);
}

void RecordDataGetInfo::forget() {
  data.clear();
  toJsonData.clear();
}

JsonError RecordDataGetInfo::dataLoading(const std::string& text) {
  std::vector<std::string> entries;
  if (JsonError error = fromJson(text, entries)) return error;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    RecordTypes::GetInfo getInfo;
    if (const JsonError error = fromJson(entries[i], getInfo))
      Logger::Warning("{0}, entry {1}: {2}", fileName(), int(i), error.text);
    else
      keep(getInfo, toJson(entries[i]));
  }
  return {};
}

void RecordDataGetInfo::oldDataLoading(const FileData& all) {
  for (const RecordTypes::GetInfo& getInfo : all.getInfoList) keep(getInfo, toLine(getInfo));
}

// Reads the second file. Returns false if it has no entries that are missing in the first one.
bool RecordDataGetInfo::loadNewer(const std::string& saved) {
  const std::string newer = (startsNewFile(unwritten) ? "" : Load(newerPath())) + unwritten;
  if (!hasEntries(newer)) return false;
  std::istringstream lines(newer);
  std::string line;
  if (!std::getline(lines, line) || (line != nameOfText(saved) && !saved.empty())) return false;
  while (std::getline(lines, line)) {
    std::string text;
    RecordTypes::GetInfo getInfo;
    // An entry is incomplete if the program was ended while writing it.
    if (!fromJson(line, text) && !fromJson(text, getInfo)) keep(getInfo, line);
  }
  return true;
}

void RecordDataGetInfo::keep(const RecordTypes::GetInfo& getInfo, std::string text) {
  if (data.size() >= DATA_LIMIT) {
    data.erase(data.begin());
    toJsonData.erase(toJsonData.begin());
  }
  data.push_back(getInfo);
  toJsonData.push_back(std::move(text));
}
