#include "lobby/lobby_requests.h"

#include "core/base/id_list.h"
#include "data/player/add_resource_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/records/record_manager.h"
#include "engine/base/format.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "lobby/mail/attachments.h"
#include "rules/errors.h"

using Place = RecordTypes::Place;

namespace {

// Returns each id as many times as the count at its index says, but at most `mostAttached` ids in all.
std::vector<int> copies(const std::string& idText, const std::string& countText) {
  const auto ids = splitIds(idText), counts = splitIds(countText);
  expect(ids && counts && areParallel(*ids, *counts), "attachments without their counts");
  std::vector<int> all;
  for (std::size_t i = 0; i < ids->size(); ++i) {
    const int room = mostAttached - int(all.size());
    all.insert(all.end(), std::size_t(std::clamp((*counts)[i], 0, room)), (*ids)[i]);
  }
  return all;
}

}  // namespace

void MessageRecv::Request(std::int64_t seq, Place from, const std::string& detail, const Callback& callback) {
  MessageRecv record;
  record.origin = from;
  record.originDetail = detail;
  Post({{"seq", seq}}, callback, record);
}

void MessageRecv::Succeed() {
  UserData::Instance()->IncResouce(origin, goodsOf(*this), originDetail);
  UIDataManager::Instance()->setMessageCount(std::max(0, UIDataManager::Instance()->messageCount() - 1));
  noteLessonsAndResearch();
}

void MessageRecvAll::Succeed() {
  AddResourceData gained;
  gained.AddGold(r_gold).AddChip(r_chip).AddBall(r_ball).AddBallSuper(r_ball_super);
  for (const auto& slot : attachmentSlots<std::string>()) {
    const std::vector<int> ids = copies(this->*slot.takenId, this->*slot.takenCount);
    if (slot.kind == RecordTypes::Kind::Mod) gained.AddMod(ids);
    if (slot.kind == RecordTypes::Kind::Item) gained.AddItem(ids);
    if (slot.kind == RecordTypes::Kind::Spray) gained.AddSpray(ids);
  }
  UserData::Instance()->IncResouce(Place::None, gained, "");
  UIDataManager::Instance()->setMessageCount(0);
  noteLessonsAndResearch();
}

void NoticeContent::Failed() {
  if (E != codeOf(Error::NotFound)) WarnOfError(*this);
}

void NoticeList::Request(const Callback& callback, const std::function<void()>& tooSoon) {
  Post({{"num", RecordManager::Instance()->GetNewestNoticeNumber()}}, callback, {}, [&](float) {
    if (tooSoon) tooSoon();
  });
}

// Deletes the stored notices if none of them is in `numbers` any more, and stores the new ones. On a device without any
// notices, all but the newest count as read.
void NoticeList::Succeed() {
  const bool bringsNotices = numbers && !titles.empty() && !date.empty();
  expect(!bringsNotices || areParallel(*numbers, titles, date), "notices without title or date");
  UIDataManager::Instance()->setMessageCount(m_c);
  if (!numbers) return;
  RecordManager& records = *RecordManager::Instance();
  const bool isFirstList = records.GetNoticeDataList().empty();
  records.CheckOldNotice(*numbers);
  for (std::size_t i = 0; bringsNotices && i < numbers->size(); ++i) {
    const int number = (*numbers)[i];
    records.AddNoticeTitle(number, titles[i], date[i]);
    if (isFirstList && i > 0) records.SetNoticeRead(number);
  }
  records.SaveData(RecordData::Kind::Notice);
  noticesStored();
}

void MissionReward::Succeed() {
  expect(number >= 1 && number <= UserRecord::MISSION_MAX, "no such slot");
  const int slot = number - 1;
  UserData& user = *UserData::Instance();
  UserRecord& record = *UserRecord::Instance();
  record.UpdateExp(0, 0, 0, 0, 0, user_exp > user.Exp);
  user.UpdateExp(user_exp);
  const TableRow<MissionScript> mission = record.GetMission(slot);
  user.IncResouce(Place::Mission, AddResourceData().AddGold(r_gold).AddBallSuper(r_ball_super),
                  engine::format("{0},{1}", slot, mission ? mission->ID : 0));
  if (mission && mission->IsTrade()) user.DecBall(mission->Goal);
  record.completeMission(slot);
  noteLessonsAndResearch();
  showNotice(1);
}

void BannerChange::Succeed() { UserData::Instance()->SetBanner(banner_id); }
