#include "data/records/record_data_get_info.h"

#include <fstream>
#include <sstream>

#include "core/base/file_in_output.h"
#include "core/base/logger.h"
#include "engine/base/bytes.h"

using namespace engine;

namespace {

// Each entry stands in the file as a text that is JSON itself.
std::string toLine(const RecordTypes::GetInfo& getInfo) { return toJson(toJson(getInfo, {.names = true})); }

std::string nameOfText(const std::string& saved) { return std::to_string(crc32(saved)); }

// All of it or nothing.
bool append(const Path& file, const std::string& text) {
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
  // Each line begins with its break, so that one that was cut off spoils no other.
  unwritten += "\n" + line;
  if (append(FileInOutput::pathForDocumentsFile(newerPath()), unwritten)) return unwritten.clear();
  Logger::Error("{0}: can't be written", newerPath());
}

void RecordDataGetInfo::load() {
  RecordData::load();
  const std::string saved = Load(path);
  if (loadNewer(saved)) {
    unwritten.clear();  // should the save fail, the second file goes on
    return Save();
  }
  deleteFile(FileInOutput::pathForDocumentsFile(newerPath()));
  unwritten = nameOfText(saved);
}

void RecordDataGetInfo::Save() {
  std::string all = "[";
  for (const std::string& line : toJsonData) all.append(all.size() > 1 ? "," : "").append(line);
  all += "]";
  if (path.empty() || !RecordData::Save(path, all)) return;
  // Should the program end here, the second file names another first one, and isn't read again.
  deleteFile(FileInOutput::pathForDocumentsFile(newerPath()));
  unwritten = nameOfText(all);
}

void RecordDataGetInfo::forget() {
  data.clear();
  toJsonData.clear();
}

JsonError RecordDataGetInfo::dataLoading(const std::string& text) {
  std::vector<std::string> entries;
  if (JsonError error = fromJson(text, entries)) return error;
  for (std::size_t i = entries.size() - std::min(entries.size(), DATA_LIMIT); i < entries.size(); ++i) {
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

// False when there is nothing in it that the first file lacks.
bool RecordDataGetInfo::loadNewer(const std::string& saved) {
  std::istringstream lines(Load(newerPath()));
  std::string line;
  if (!std::getline(lines, line) || (line != nameOfText(saved) && !saved.empty())) return false;
  while (std::getline(lines, line)) {
    std::string text;
    RecordTypes::GetInfo getInfo;
    // One is incomplete when the program ended while writing it.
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
