// The notices of the game's makers, and which the player has read. Each language has its own.
#pragma once

#include "data/records/record_data.h"

class RecordDataNotice : public RecordData {
 public:
  RecordDataNotice() : RecordData(Notice) {}

  // When none of these is known any more, all are forgotten.
  void CheckOldNotice(const std::vector<int>& numbers);
  // A new one is unread, or left out when it is older than two weeks. The caller saves.
  void AddNoticeTitle(int number, const std::string& title, const std::string& dateOfServer);
  void RemoveNoticeData(int number);
  void SetNoticeRead(int number);
  bool isNoticeRead(int number) const;
  const std::vector<RecordTypes::NoticeData>& GetNoticeDataList() const { return data; }

  void Save() override;

 private:
  std::string fileName() const override { return getFileNameVer3(4, kind); }
  void forget() override { data.clear(); }
  engine::JsonError dataLoading(const std::string& text) override;
  void sort();

  std::vector<RecordTypes::NoticeData> data;  // the latest first
};
