// Data of an account that only this device stores, not the server: what the player received and when, which things are
// new or locked, which notices were read, and other players' equipment. Each kind has a file of its own.
#pragma once

#include "core/base/singleton.h"
#include "data/player/hero_info.h"
#include "data/records/record_data_by_key.h"
#include "data/records/record_data_event.h"
#include "data/records/record_data_get_info.h"
#include "data/records/record_data_marks.h"
#include "data/records/record_data_notice.h"
#include "data/records/record_data_scan_info.h"

class AddResourceData;

// The heroes of a league opponent, as analysed for the player.
struct AnalysisData {
  std::string nickname;
  engine::Date date;
  std::vector<HeroInfo> hero_info;
  FIELDS(nickname, date, hero_info)
};

class RecordDataAnalysis : public RecordDataByKey<AnalysisData, &AnalysisData::nickname> {
 public:
  RecordDataAnalysis() : RecordDataByKey(Analysis) {}
};

class RecordManager : public Singleton<RecordManager>, public RecordTypes {
  COMPONENT(RecordManager, Singleton<RecordManager>)

  using AnalysisData = ::AnalysisData;
  using ScanData = ::ScanData;
  using ScanHeroData = ::ScanHeroData;

  // Loads the files of the account that has just logged in. Nothing is recorded before.
  void loginComplete();
  bool isLoginComplete = false;
  void SaveData(RecordData::Kind kind);

  // Records of received things.
  static GetInfo CREATE_GET_INFO(Place place, const AddResourceData& resource, engine::Date date,
                                 const std::string& data);
  void ItemGet(Place place, const AddResourceData& resource, const std::string& data);
  void ItemGet(const GetInfo& getInfo);
  const std::vector<GetInfo>& GetAllList() const { return getinfoData.GetAllList(); }  // oldest first
  std::vector<GetInfo> GetInfoList(engine::Date after) const;
  // Returns the entries of the latest day up to `date` that has any, newest first.
  std::vector<GetInfo> GetInfoListReverseDate(engine::Date date) const;
  int GetRecordAllCount() const { return int(GetAllList().size()); }

  // Things that the player hasn't looked at yet. The screens that show them save the changes when they close.
  void SetCheckNewItem(Kind kind, int id) { newCheckData.mark(kind, id); }
  void ItemCheck(Kind kind, int id) { newCheckData.unmark(kind, id); }
  bool IsNewItem(Kind kind, int id) { return newCheckData.isMarked(kind, id); }
  int GetNewItemCount(Kind kind) { return int(GetNewItemList(kind).size()); }
  const std::vector<int>& GetNewItemList(Kind kind);
  bool isKindNew(Kind kind) const { return !newCheckData.marked(kind).empty(); }

  // Locked things, which can't be split or combined.
  void SetLock(Kind kind, int id, bool isLock);
  bool IsLockItem(Kind kind, int id) { return lockData.isMarked(kind, id); }

  void PlayEvent(EventRecordKind kind, int value) { eventData.PlayEvent(kind, value); }
  int GetPlayEvent(EventRecordKind kind) const { return eventData.GetPlayEvent(kind); }

  // Notices, latest first.
  void CheckOldNotice(const std::vector<int>& numbers) { noticeData.CheckOldNotice(numbers); }
  void AddNoticeTitle(int number, const std::string& title, const std::string& date) {
    noticeData.AddNoticeTitle(number, title, date);
  }
  void RemoveNoticeData(int number) { noticeData.RemoveNoticeData(number); }
  void SetNoticeRead(int number) { noticeData.SetNoticeRead(number); }
  bool isNoticeRead(int number) const { return noticeData.isNoticeRead(number); }
  int GetNewestNoticeNumber() const { return GetNoticeDataList().empty() ? 0 : GetNoticeDataList().front().number; }
  const std::vector<NoticeData>& GetNoticeDataList() const { return noticeData.GetNoticeDataList(); }

  // Analysed opponents in the league.
  bool IsAnalysis(const std::string& nickname) const { return GetAnalysis(nickname) != nullptr; }
  const AnalysisData* GetAnalysis(const std::string& nickname) const { return analysisData.find(nickname); }
  void SetAnalysis(const std::string& nickname, const std::vector<HeroInfo>& hero_info) {
    analysisData.set({nickname, engine::Date::localNow(), hero_info});
  }

  // Other players' equipment of a hero or a line-up; only the last one of each is kept.
  using Ids = std::vector<int>;
  void SetScanInfo(const std::string& nickname, int comment_seq, const std::string& clan_name, int banner,
                   const ScanHeroData& hero);
  void SetScanInfo(const std::string& nickname, int comment_seq, const std::string& clan_name, int banner,
                   const std::vector<ScanHeroData>& heroes, int formation);
  const ScanData* GetScanInfo(int hero_id) const { return GetScanInfo(Ids{hero_id}); }
  const ScanData* GetScanInfo(const Ids& hero_ids) const { return scanData.find(RecordDataScanInfo::keyOf(hero_ids)); }
  void RemoveScanInfo(int hero_id) { RemoveScanInfo(Ids{hero_id}); }
  void RemoveScanInfo(const Ids& hero_ids) { scanData.remove(RecordDataScanInfo::keyOf(hero_ids)); }

 private:
  void record(const GetInfo& getInfo, Kind lastNew);
  void saveHistory() { getinfoData.Save(); }
  std::array<RecordData*, 7> all();

  RecordDataGetInfo getinfoData;
  RecordDataNew newCheckData;
  RecordDataLock lockData;
  RecordDataEvent eventData;
  RecordDataNotice noticeData;
  RecordDataAnalysis analysisData;
  RecordDataScanInfo scanData;
};
