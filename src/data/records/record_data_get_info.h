// What the player received, the latest 999 times.
//
// The file holds them all, so writing it takes longer than a reward may. Each new one therefore goes to the end of a
// second file, which the next login, or the next save, takes into the first.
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

  std::vector<RecordTypes::GetInfo> data;  // the oldest first
  std::vector<std::string> toJsonData;     // the same, as they stand in the file
  // What the second file still lacks: its first line, which tells the first file that it continues, and entries that
  // the disk refused.
  std::string unwritten;
};
