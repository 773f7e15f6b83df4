// Requests of the lobby: the current day, missions, lessons, mail and notices.
#include "lobby/lobby_requests.h"
#include "data/player/feats.h"
#include "data/tables/mission_script.h"
#include "engine/base/number.h"
#include "lobby/mail/attachments.h"
#include "lobby/time_update.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/contains.h"
#include "server/game_server.h"
#include "server/league.h"
#include "server/letters.h"
#include "server/requests.h"
#include "server/rewards.h"
#include "tutorial/lesson_opening.h"
#include "tutorial/tutorial_requests.h"

using Call = GameServer::Call;

namespace {

constexpr std::size_t mailsAPage = 20;
constexpr int expiredMailsKept = 100;

void tellMissions(const Account& account, TimeUpdate& reply) {
  const std::pair<int*, int*> slots[] = {{&reply.m_l_id_1, &reply.m_c_1},
                                         {&reply.m_l_id_2, &reply.m_c_2},
                                         {&reply.m_l_id_3, &reply.m_c_3},
                                         {&reply.m_l_id_4, &reply.m_c_4}};
  for (std::size_t slot = 0; slot < std::min(std::size(slots), account.missions.size()); ++slot) {
    *slots[slot].first = account.missions[slot].id;
    *slots[slot].second = account.missions[slot].taken;
  }
}

void tellDay(const Call& call, TimeUpdate& reply) {
  Account& account = call.account();
  keepUp(account, call.game.tables);
  reply.sec_std = endOfToday().toUnix();
  reply.sec_sp = account.superPassEnd.toUnix();
  reply.a_c = attendanceDay(account);
  reply.t_a = account.school_record_info.TotalAttendance;
  reply.a_r = std::exchange(account.attendanceTold, true);
  reply.t_h_id = heroOnSale(account, call.game.tables);
  reply.t_h_price = thing::todaysPrice;
  reply.t_h_date = serverTime(endOfToday());
  tellMissions(account, reply);
  reply.exp_info = account.exp_info;
  reply.setMissions(account.worldMissions);
  reply.event_list = account.event_list;
  reply.event_fools_day = account.event_fools_day;
}

void rewardMission(const Call& call, MissionReward& reply) {
  Account& account = call.account();
  reply.number = call.number("number");
  require(reply.number >= 1 && reply.number <= int(account.missions.size()), Error::BadRequest);
  Account::Mission& slot = account.missions[std::size_t(reply.number - 1)];
  const MissionScript& mission = call.game.tables.missions.named(slot.id);
  require(!std::exchange(slot.taken, true), Error::AlreadyTaken);
  require(mission.progress(account.feats(call.game.tables)).isReached(), Error::NotReached);

  if (mission.IsTrade()) account.pay(Goods().AddBall(mission.Goal));
  const Goods goods = rewards::mission(mission);
  account.gain(goods, call.game.tables);
  rewards::earnExperience(account, rewards::Deed::Mission);
  reply.user_exp = account.exp;
  reply.r_gold = goods.gold;
  reply.r_ball_super = goods.ballSuper;
}

// Whether the player has met the conditions that open the lesson, by the same rules as in the client.
bool isOpen(const ClickSchoolScript& lesson, const Account& account, const GameTables& tables) {
  PlayerProgress player{.tutorials = account.tutorial.complete_tutorial,
                        .hasMissionsOfTheWorld = !account.worldMissions.empty() && account.worldMissions.front().i > 0};
  for (const ClickSchoolScript& other : tables.lessons)
    if (!contains(account.school_list, other.id)) player.addFollowingLessons(other);
  for (const StageDataScript& stage : tables.stages)
    if (account.hasCleared(tables, stage.ID)) player.stages.insert(stage.ID);
  for (const HeroInfo& hero : account.hero_info) player.addHero(hero.r, hero.t);
  return std::ranges::all_of(lesson.openSorts, [&](auto condition) { return isOpenTo(player, lesson.id, condition); });
}

void rewardLesson(const Call& call, ClickSchoolReward& reply) {
  Account& account = call.account();
  const ClickSchoolScript& lesson = call.game.tables.lessons.named(call.number("click_school_id"));
  require(!contains(account.school_list, lesson.id), Error::AlreadyTaken);
  require(isOpen(lesson, account, call.game.tables), Error::Locked);
  const bool isReached = areReached(lesson.progress(account.feats(call.game.tables)));
  // Guided lessons are done when their guide ends, which the client reports.
  require(isReached || lesson.IsGuideTutorialType(), Error::NotReached);
  account.gain(ClickSchoolReward::rewardOf(lesson), call.game.tables);
  account.school_list.push_back(lesson.id);
  reply.click_school_id = lesson.id;
}

// ---- Mail

// Returns the mails that haven't expired. If the system's clock is ahead, others will return, so they are only deleted
// after many new ones.
std::ranges::subrange<std::vector<MessageData>::iterator> mailboxOf(const Call& call) {
  Account& account = call.account();
  const auto isExpired = [](const MessageData& mail) { return secondsLeft(mail) <= 0; };
  std::erase_if(account.mail, [&](const MessageData& mail) {
    return isExpired(mail) && mail.seq + expiredMailsKept < account.mailsSent;
  });
  std::ranges::sort(account.mail, {}, &MessageData::seq);
  return std::ranges::stable_partition(account.mail, isExpired);
}

std::int64_t mailNumber(const Call& call, std::string_view field) {
  return engine::parseLong(call.text(field)).value_or(0);
}

void listMail(const Call& call, MessageList& reply) {
  settleLeague(call.game, call.account());
  sendEventGifts(call.account());
  const std::int64_t last = mailNumber(call, "num");
  for (MessageData mail : mailboxOf(call)) {
    mail.remain_time = secondsLeft(mail);
    if (mail.seq > last && reply.message_list.size() < mailsAPage) reply.message_list.push_back(std::move(mail));
  }
}

void tell(int& told, int number) { told = number; }
void tell(std::string& told, int number) { told += (told.empty() ? "" : ",") + std::to_string(number); }

template <class Ids>
void take(const Call& call, const MessageData& mail, Attachments<Ids>& reply) {
  call.account().gain(goodsOf(mail), call.game.tables);
  for (const auto& slot : attachmentSlots<Ids>()) {
    if (mail.*slot.id == 0) continue;
    tell(reply.*slot.takenId, mail.*slot.id);
    tell(reply.*slot.takenCount, mail.*slot.count);
  }
  reply.r_gold += mail.gold;
  reply.r_chip += mail.chip;
  reply.r_ball += mail.ball;
  reply.r_ball_super += mail.ball_super;
}

void takeOneMail(const Call& call, MessageRecv& reply) {
  const auto box = mailboxOf(call);
  const auto mail = std::ranges::find(box, mailNumber(call, "seq"), &MessageData::seq);
  require(mail != box.end(), Error::NotFound);
  take(call, *mail, reply);
  call.account().mail.erase(mail);
}

void takeAllMail(const Call& call, MessageRecvAll& reply) {
  const auto box = mailboxOf(call);
  for (const MessageData& mail : box) take(call, mail, reply);
  call.account().mail.erase(box.begin(), box.end());
}

// ---- Notices

bool isValid(const ServerNotice& notice, const Account& account) {
  return notice.event == 0 || isRunning(account, notice.event);
}

// Returns the date that all notices show: that of the account's creation plus all full weeks since. The client ignores
// notices that are older than two weeks.
engine::Date dateOfNotices(const Account& account) {
  return account.created + std::chrono::floor<std::chrono::weeks>(engine::Date::utcNow() - account.created);
}

void listNotices(const Call& call, NoticeList& reply) {
  sendEventGifts(call.account());
  std::vector<int>& numbers = reply.numbers.emplace();
  for (const ServerNotice& notice : call.game.tables.notices) {
    if (!isValid(notice, call.account())) continue;
    numbers.push_back(notice.number);
    reply.titles.push_back(inLanguageOf(call.account(), notice.title));
    reply.date.push_back(serverTime(dateOfNotices(call.account())));
  }
  reply.m_c = int(mailboxOf(call).size());
}

void tellNotice(const Call& call, NoticeContent& reply) {
  const std::vector<ServerNotice>& notices = call.game.tables.notices;
  const auto notice = std::ranges::find(notices, call.number("number"), &ServerNotice::number);
  require(notice != notices.end() && isValid(*notice, call.account()), Error::NotFound);
  reply.content = inLanguageOf(call.account(), notice->content);
}

}  // namespace

void registerLobbyRequests(GameServer& game) {
  game.answer<TimeUpdate>(tellDay);
  game.answer<MissionReward>(rewardMission);
  game.answer<ClickSchoolReward>(rewardLesson);
  game.answer<MessageList>(listMail);
  game.answer<MessageRecv>(takeOneMail);
  game.answer<MessageRecvAll>(takeAllMail);
  game.answer<NoticeList>(listNotices);
  game.answer<NoticeContent>(tellNotice);
}
