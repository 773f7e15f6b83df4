#include "rewards/banner_script.h"

#include "core/base/time_util.h"
#include "data/player/user_data.h"
#include "engine/base/format.h"
#include "engine/base/number.h"

using namespace engine;

namespace {

const TableFile<BannerScript> file("banner");

std::string dayOf(const std::string& serverTime) {
  const Date date = TimeUtil::ConverterServerTimeToDateTimeUTC(serverTime);
  return date == Date() ? "" : format("{0:yyyy.MM.dd}", date);
}

std::string syncRateOf(const std::string& experience) {
  const std::optional<int> exp = parseInt(experience);
  return exp ? std::to_string(UserData::GetSyncRate(*exp)) + "%" : "";
}

}  // namespace

void BannerScript::read(Cells& row) {
  row.read(ID, 0, 999);
  row.read(b_p_id, 0, 9);
  row.read(b_p_c_id, 0, 999);
  row.read(b_i_p_id, 0, 999);
  row.read(Info);
  row.text(info_desc, "info_desc");
}

std::string BannerScript::ConvertInfo(const std::string& value) const {
  switch (Info) {
    case DATE: return dayOf(value);
    case SYNC: return syncRateOf(value);
    default: return value;
  }
}
