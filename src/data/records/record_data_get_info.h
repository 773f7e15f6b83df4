// The last 999 entries about things that the player has received.
//
// The file contains all entries, so rewriting it takes too long for each reward. New entries are therefore appended to
// a second file, which the next login or save merges into the first one.
#pragma once

#include "data/records/record_data.h"

class RecordDataGetInfo : public RecordData {
 public:
  static constexpr std::size_t DATA_LIMIT = 999;

  RecordDataGetInfo() : RecordData(GetInfo) {}

  const std::vector<RecordTypes::GetInfo>& GetAllList() const { return data; }
  void Add(const RecordTypes::GetInfo& getInfo);

  void load() override;
  void Save() override;

 private:
  bool hasOldFiles() const override { return true; }
  void forget() override;
  engine::JsonError dataLoading(const std::string& text) override;
  void oldDataLoading(const FileData& all) override;

  std::string newerPath() const { return path + ".newer"; }
  bool loadNewer(const std::string& saved);
  void keep(const RecordTypes::GetInfo& getInfo, std::string text);

  std::vector<RecordTypes::GetInfo> data;  // oldest first
  std::vector<std::string> toJsonData;     // the same entries, as they are written to the file
  // Text that is still to be written to the second file: its first line, which is a checksum of the first file, and
  // entries that couldn't be written.
  std::string unwritten;
};
