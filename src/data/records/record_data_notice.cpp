/*
 * Maintains the list of notices, identified by number and sorted with the highest number first.
 * Titles and dates come from the server, while the read flag is set here and survives an update.
 * Removing a notice or marking it as read saves at once, but adding one doesn't.
 */
#include "data/records/record_data_notice.h"

#include <algorithm>

#include "core/base/time_util.h"

using namespace engine;

namespace {

// A template, so that it gives a const iterator for const lists too; the result is end() if the
// number is unknown.
template <class List>
auto numbered(List& notices, int number) {
  return std::ranges::find(notices, number, &RecordTypes::NoticeData::number);
}

}  // namespace

void RecordDataNotice::CheckOldNotice(const std::vector<int>& numbers) {
  // An empty list of numbers matches nothing, so it clears the notices as well.
  if (std::ranges::any_of(numbers, [this](int number) { return numbered(data, number) != data.end(); })) return;
  data.clear();
  Save();
}

void RecordDataNotice::AddNoticeTitle(int number, const std::string& title, const std::string& dateOfServer) {
  const Date date = TimeUtil::ConverterServerTimeToDateTimeUTC(dateOfServer);
  if (const auto known = numbered(data, number); known != data.end()) {
    known->title = title;
    // No sorting is needed here, since the order depends on the number and not on the date.
    known->date = date;
  } else if (date >= Date::localNow().startOfDay() - std::chrono::days(14)) {
    data.push_back({number, title, date});
    sort();
  }
}

void RecordDataNotice::RemoveNoticeData(int number) {
  const auto notice = numbered(data, number);
  if (notice == data.end()) return;
  data.erase(notice);
  Save();
}

void RecordDataNotice::SetNoticeRead(int number) {
  const auto notice = numbered(data, number);
  if (notice == data.end() || notice->read) return;
  notice->read = true;
  Save();
}

bool RecordDataNotice::isNoticeRead(int number) const {
  const auto notice = numbered(data, number);
  return notice != data.end() && notice->read;
}

void RecordDataNotice::Save() { RecordData::Save(path, toJson(data)); }

JsonError RecordDataNotice::dataLoading(const std::string& text) {
  std::vector<RecordTypes::NoticeData> stored;
  JsonError error = fromJson(text, stored);
  for (const RecordTypes::NoticeData& notice : stored) {
    // A notice without a date is dropped. If a number occurs twice, the first date stays, but
    // title and read flag come from the later entry.
    if (notice.date == Date()) continue;
    const auto known = numbered(data, notice.number);
    if (known == data.end())
      data.push_back(notice);
    else
      std::tie(known->title, known->read) = std::tie(notice.title, notice.read);
  }
  sort();
  return error;
}

void RecordDataNotice::sort() { std::ranges::sort(data, std::ranges::greater(), &RecordTypes::NoticeData::number); }
