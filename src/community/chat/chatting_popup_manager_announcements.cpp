// Announcements are sent as a kind and some ids, so that all players read them in their own language.
#include <algorithm>

#include "community/book/book_builds.h"
#include "community/chat/chat_messages.h"
#include "community/chat/chatting_popup_manager.h"
#include "community/chat/loot_words.h"
#include "core/base/id_list.h"
#include "core/tables/lang.h"
#include "data/player/add_resource_data.h"
#include "data/player/hero_data.h"
#include "engine/base/bytes.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/data/json.h"
#include "rewards/weekly/weekly_reward_script.h"

using namespace engine;
using Manager = ChattingPopupManager;
using Words = std::optional<std::string>;

namespace {

// Sends only while the channel is open. Otherwise the announcement is lost, because nothing is
// queued and no connection is opened here.
void announce(Manager::Kind kind, const std::string& data) {
  if (Nets::IsOpenGameChatting()) Net::WebSocket::SystemChat::REQ(kind, data);
}

// Applied on both sides: announceUpgrade sends only listed values, and upgradeWords rejects a
// received value that isn't in the list.
bool isMilestone(int value) { return std::ranges::count(Manager::UP_GRADE_LIST, value) > 0; }

void announceUpgrade(Manager::Kind kind, int heroId, int value) {
  if (isMilestone(value)) announce(kind, toJson(Manager::UpgradeData{heroId, value}));
}

// The data comes from other players' clients, so the functions below check it.

Words reviewWords(const std::string& data) {
  // Rejected ids come back as an empty list, and a result without names drops the line.
  const std::string names = book::namesOf(Manager::reviewedHeroes(data));
  return names.empty() ? Words() : format(Lang::MSG("CHATTING_REVIEW_REGISTER"), names);
}

Words weekRewardWords(const std::string& data) {
  // Text that isn't a number is looked up as id 0. The line is dropped if no reward is found.
  const auto reward = WeeklyRewardScript::GET(parseInt(data).value_or(0));
  return reward ? format(Lang::MSG("CHATTING_WEEK_REWARD"), reward->name) : Words();
}

Words upgradeWords(const char* key, const std::string& data) {
  Manager::UpgradeData upgrade;
  // The order matters: the fields are checked only after the JSON has been read, and isHero must
  // hold before the name is taken below, because the table row is used there without a check for
  // null.
  if (fromJson(data, upgrade) || !book::isHero(upgrade.hero_id) || !isMilestone(upgrade.value)) return std::nullopt;
  return format(Lang::MSG(key), StageUnitScript::GET(upgrade.hero_id)->name, upgrade.value,
                Lang::ToHangleConsonant3(std::to_string(upgrade.value)));
}

Words lootingWords(const std::string& data) {
  LootingData loot;
  return fromJson(data, loot) ? Words() : wordsFor(loot);
}

Words wordsOf(Manager::Kind kind, const std::string& data) {
  switch (kind) {
    case Manager::Normal:
    case Manager::Macro:
    case Manager::Event: return "";
    case Manager::Review: return reviewWords(data);
    case Manager::WeekReward: return weekRewardWords(data);
    case Manager::RankUp: return upgradeWords("CHATTING_HERO_RANK_UP", data);
    case Manager::TechUp: return upgradeWords("CHATTING_HERO_TECH_UP", data);
    case Manager::Looting: return lootingWords(data);
  }
  // A kind outside the enum matches no case and ends up here, so that its line is dropped. As
  // there is no default case, compilers can warn about a new kind that isn't handled.
  return std::nullopt;
}

}  // namespace

// ---- Sending announcements

void Manager::AddLooting(RecordTypes::Place place, const AddResourceData& resource, const std::string& data) {
  // Each id gets its own LootingData, because an announcement names a single thing. The member
  // pointer selects the field to fill, while the other ids stay 0. If only item 9 of the items 5
  // and 9 is worth telling, one message with item_id 9 is sent.
  const auto tell = [&](const std::vector<int>& ids, int LootingData::* kind) {
    for (const int id : ids) {
      LootingData loot{.place = place, .data = sharedData(place, data)};
      loot.*kind = id;
      if (isWorthTelling(loot)) announce(Looting, toJson(loot, {.names = true}));
    }
  };
  tell(resource.item, &LootingData::item_id);
  tell(resource.skin, &LootingData::skin_id);
  tell(resource.mod, &LootingData::mod_id);
  tell(resource.hero, &LootingData::hero_id);
}

void Manager::AddRankUp(int heroId, int resultRank) { announceUpgrade(RankUp, heroId, resultRank); }
void Manager::AddTechUp(int heroId, int resultTech) { announceUpgrade(TechUp, heroId, resultTech); }

void Manager::AddReview(int heroId) { announce(Review, std::to_string(heroId)); }

// The ids 1 to 5 become "1,2,3,4,5", which reviewedHeroes splits again on the receiving side.
void Manager::AddReview(int id1, int id2, int id3, int id4, int id5) {
  announce(Review, format("{0},{1},{2},{3},{4}", id1, id2, id3, id4, id5));
}

// ---- Reading received lines

Manager::ChatData Manager::MAKE_NORMAL_CHAT_DATA(const std::string& nickname, const std::string& msg, std::int64_t time,
                                                 bool isRecent) {
  // The typed text is stored as it came. GameChat passes it through plainText when it shows the
  // line.
  return {Normal, nickname, msg, time, isRecent, ""};
}

std::optional<Manager::ChatData> Manager::MAKE_CHAT_DATA(Kind kind, const std::string& nickname,
                                                         const std::string& data, std::int64_t time, bool isRecent) {
  // Invalid Base64 and rejected data both end in nullopt. The decoded payload is kept in the line,
  // because GameChat reads the ids from it again when the line is clicked.
  const std::optional<std::string> payload = fromBase64(data);
  const Words words = payload ? wordsOf(kind, *payload) : Words();
  if (!words) return std::nullopt;
  return ChatData{kind, nickname, *words, time, isRecent, *payload};
}

// Accepts one known hero or a valid lineup, and otherwise returns an empty list, never a part of
// the ids.
std::vector<int> Manager::reviewedHeroes(const std::string& data) {
  const std::vector<int> ids = splitPlaces(data);
  return (ids.size() == 1 && book::isHero(ids[0])) || book::isLineup(ids) ? ids : std::vector<int>();
}
