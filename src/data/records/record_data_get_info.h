// The last 999 entries about things that the player has received.
#pragma once

#include "data/records/record_data.h"

class RecordDataGetInfo : public RecordData {
 public:
  static constexpr std::size_t DATA_LIMIT = 999;

  RecordDataGetInfo() : RecordData(GetInfo) {}

  const std::vector<RecordTypes::GetInfo>& GetAllList() const { return data; }
  void Add(const RecordTypes::GetInfo& getInfo);  // doesn't save

  void load() override;
  void Save() override;

 private:
  bool hasOldFiles() const override { return true; }
  void forget() override;
  engine::JsonError dataLoading(const std::string& text) override;
  void oldDataLoading(const FileData& all) override;

  void takeOverNewer(const std::string& text);
  void keep(const RecordTypes::GetInfo& getInfo, std::string text);

  std::vector<RecordTypes::GetInfo> data;  // oldest first
  std::vector<std::string> toJsonData;     // the same entries, as they are written to the file
  std::vector<std::string> unreadable;     // entries that this version can't read; they stay in the file
};
