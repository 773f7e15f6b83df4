// The operators' notices, and which of them the player has read. Each language has its own file.
#pragma once

#include "data/records/record_data.h"

class RecordDataNotice : public RecordData {
 public:
  RecordDataNotice() : RecordData(Notice) {}

  // Deletes all notices if none of these numbers is known.
  void CheckOldNotice(const std::vector<int>& numbers);
  // Adds or updates a notice. New notices are unread; they are ignored if they are older than two weeks. The caller
  // saves.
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

  std::vector<RecordTypes::NoticeData> data;  // latest first
};
