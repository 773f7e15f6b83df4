#include "server/calendar.h"

#include "data/tables/mission_script.h"
#include "data/tables/summon_script.h"
#include "data/tables/tutorial_script.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "research/research_script.h"
#include "rules/gifts.h"
#include "rules/missions.h"
#include "server/account.h"
#include "server/contains.h"
#include "server/game_tables.h"
#include "server/keep.h"
#include "server/letters.h"
#include "server/rewards.h"

using namespace engine;
using std::chrono::days;

namespace {

constexpr int secondsOfADay = 24 * 60 * 60;
constexpr days wordEventLasts(gift::eventDays);
constexpr days foolsEventLasts(7);  // from the first of April on
constexpr int lessonOfWorldMissions = 65, weeksToRest = 4;

// Returns the day's missions: trading balls, and one mission each on the world map, in the league and on the war
// island. Each place has several, which take turns.
std::vector<Account::Mission> missionsOf(int day, const GameTables& tables) {
  std::array<std::vector<int>, mission::missionsPerDay> bySlot;
  for (const MissionScript& mission : tables.missions)
    bySlot[std::min(std::size_t(mission.GetPlace()), bySlot.size() - 1)].push_back(mission.ID);
  std::vector<Account::Mission> missions;
  for (const std::vector<int>& ids : bySlot) missions.push_back({ids.empty() ? 0 : ids[std::size_t(day) % ids.size()]});
  return missions;
}

// Returns the counts that begin anew each day.
std::array<int*, 15> countsOfDay(Account& account) {
  RecordInfo& record = account.record_info;
  ExpInfo& exp = account.exp_info;
  return {&record.DailyWorld,   &record.DailyWorldWin,    &record.DailyLeague,  &record.DailyLeagueWin,
          &record.DailyDefence, &record.DailyDefencePlay, &record.DailySummon,  &record.DailySummonWin,
          &exp.ExpWorldWin,     &exp.ExpChallengeWin,     &exp.ExpLeagueWin,    &exp.ExpSummonWin,
          &exp.ExpDefenceWin,   &exp.ExpMission,          &account.league.tries};
}

void sendPassGift(Account& account) {
  account.send(RecordTypes::Place::Attendance, rewards::attendance(attendanceDay(account)), "0");
}

void attend(Account& account) {
  ++account.school_record_info.TotalAttendance;
  account.attendanceTold = false;
  const int day = attendanceDay(account);
  account.send(RecordTypes::Place::Attendance, rewards::attendance(day), std::to_string(day));
  if (Date::utcNow() <= account.superPassEnd) sendPassGift(account);
}

void openEvents(Account& account) {
  const Date now = Date::utcNow(), begin = std::min(account.created, now).startOfDay();
  account.event_list.clear();
  const auto runs = [&](int event, Date start, days length) {
    if (now < start || now >= start + length) return false;
    account.event_list.push_back({event, serverTime(start), serverTime(start + length)});
    return true;
  };
  if (runs(EventList::WORD, begin, wordEventLasts) && !account.event_word_completion)
    account.event_word_completion.emplace();
  for (const int event : {EventList::REVIEW, EventList::PUSH}) runs(event, begin, wordEventLasts);
  if (!runs(EventList::APRIL_FOOL, Date(now.parts().year, 4, 1), foolsEventLasts))
    account.event_fools_day.reset();
  else if (!account.event_fools_day)
    account.event_fools_day = EventFoolsDay{.l = EventFoolsDay::KIND(1 + today() % EventFoolsDay::DEFENCE)};
}

// Sends the mission's reward by mail if the player has done the mission, but hasn't taken the reward.
void sendMissionReward(Account& account, WorldMission& mission, const GameTables& tables) {
  const WorldMissionScript* const row = tables.worldMissions.find(mission.i);
  if (!row || mission.c < row->count || std::exchange(mission.r, true)) return;
  account.send(RecordTypes::Place::StageWeekMission, rewards::worldMission(account), std::to_string(mission.i));
}

// Begins a week's missions. Once the player knows the missions, a person whose mission was done gives none in every
// fourth week; `r` is then set, so that handOutWorldMissions chooses none. Kim always gives one, as there are no texts
// for a week without.
void beginWorldMissions(Account& account) {
  const bool knowsThem = std::ranges::count(account.school_list, lessonOfWorldMissions) > 0;
  for (int slot = 0; slot < int(account.worldMissions.size()); ++slot) {
    WorldMission& mission = account.worldMissions[std::size_t(slot)];
    const bool mayRest = mission.i != 0 && mission.r && slot + 1 != WorldMissionScript::KIM;
    mission = {.r = knowsThem && mayRest && (weekOf(today()) + slot) % weeksToRest == 0};
  }
}

void beginDay(Account& account, const GameTables& tables) {
  account.missions = missionsOf(today(), tables);
  account.event_fools_day.reset();
  attend(account);
  if (account.school_record_info.TotalAttendance == gift::attendanceDays) thankForFirstWeek(account, tables);
}

// Returns how late a player wins the hero without super balls: 0 if it can still be chosen in the tutorial, otherwise
// the position of the research goal that brings it.
std::size_t whenWon(int hero, const Account& account, const GameTables& tables) {
  const bool isChosenSoon = account.hero_info.empty() && std::ranges::any_of(tables.tutorial, [=](const auto& step) {
                              return step.left_hero == hero || step.right_hero == hero;
                            });
  if (isChosenSoon) return 0;
  const auto goal = std::ranges::find_if(tables.research, [&](const ResearchScript& each) {
    return each.Kind == ResearchScript::HERO && each.Reward == hero && !contains(account.research_list, each.ID);
  });
  return std::size_t(goal - tables.research.begin()) + 1;  // heroes without a goal come last
}

// Returns the hero to sell. If the player owns the hero of the day, that hero stays, because its skins are sold, too.
// Otherwise it is the missing hero that the player would win last; of several, the one that is next in the order of
// heroOfTheDay.
int heroFor(const Account& account, const GameTables& tables) {
  std::vector<int> heroes = tables.heroes;
  std::ranges::rotate(heroes, std::ranges::find(heroes, heroOfTheDay(tables)));
  if (account.findHero(heroes.front())) return heroes.front();
  std::erase_if(heroes, [&](int hero) { return account.findHero(hero); });
  return *std::ranges::max_element(heroes, {}, [&](int hero) { return whenWon(hero, account, tables); });
}

Date endOf(const MessageData& mail) { return parseDate(mail.delete_date, Zone::Utc).value_or(Date()); }

// Leaves the account's day for today. Begins today, or its week, only if the player hasn't been there yet: what a wrong
// clock has interrupted goes on.
void changeDay(Account& account, const GameTables& tables) {
  std::vector<Account::EarlierDay>& earlier = account.earlierDays;
  if (weekOf(account.day) != weekOf(today()))
    for (WorldMission& mission : account.worldMissions) sendMissionReward(account, mission, tables);
  Account::EarlierDay left{account.day, account.missions, account.worldMissions, {}};
  for (int* const count : countsOfDay(account)) left.counts.push_back(std::exchange(*count, 0));
  if (account.event_word_completion) account.event_word_completion->beginDay();
  if (left.day != 0) keepLast(earlier, left, periodsKept);
  account.day = today();

  const auto isThisWeek = [](const Account::EarlierDay& each) { return weekOf(each.day) == weekOf(today()); };
  if (const auto last = std::find_if(earlier.rbegin(), earlier.rend(), isThisWeek); last != earlier.rend())
    account.worldMissions = last->worldMissions;
  else
    beginWorldMissions(account);
  handOutWorldMissions(account, tables);

  if (const auto known = std::ranges::find(earlier, today(), &Account::EarlierDay::day); known != earlier.end()) {
    account.missions = known->missions;
    if (left.day > today())  // otherwise only a clock that was ahead has shown today before, and the counts begin anew
      for (std::size_t i = 0; i < known->counts.size(); ++i) *countsOfDay(account).at(i) = known->counts[i];
    earlier.erase(known);
  } else {
    beginDay(account, tables);
  }
}

}  // namespace

// Day 0, the first of 1970, was a Thursday. 0 stands for no week, so the first days count for the next one.
int weekOf(int day) { return std::max((day + 3) / 7, 1); }
int dayOf(Date date) { return int(date.toUnix() / secondsOfADay); }
int today() { return dayOf(Date::utcNow()); }
Date endOfToday() { return Date::utcNow().startOfDay() + days(1); }
std::string serverTime(Date date) { return format("{0:yyyy-MM-dd HH:mm:ss}", date.toUtc()); }

void limitWaits(Account& account) {
  const Date now = Date::utcNow();
  const auto limit = [](Date& date, Date latest) { date = std::min(date, latest); };
  for (Date& review : account.lastReviews) limit(review, now);
  limit(account.lastEventGifts, now + days(1));  // today's may have come already
  limit(account.foolsBoxOpens, now + foolsBoxPause);
  HeroWorkInfo& work = account.hero_work_info;
  for (std::size_t slot = 0; slot < work.exploration_time.size(); ++slot) {
    const Date latest = now + std::chrono::hours(work.exploration_hour.at(slot));
    if (parseDouble(work.exploration_time[slot]) > latest.toUnix())
      work.exploration_time[slot] = std::to_string(std::int64_t(latest.toUnix()));
  }
}

void keepUp(Account& account, const GameTables& tables) {
  if (account.day != today()) changeDay(account, tables);
  openEvents(account);
  sendEventGifts(account);
  if (account.event_fools_day)
    account.event_fools_day->p_t = int(std::max(std::ceil(toSeconds(account.foolsBoxOpens - Date::utcNow())), 0.0));
}

void sendEventGifts(Account& account) {
  const Date now = Date::utcNow(), since = std::max(account.lastEventGifts, std::min(account.created, now));
  const auto letters = std::ranges::count_if(gift::letterHours, [&](int hour) {
    const Date time = now.startOfDay() + std::chrono::hours(hour);
    return (time <= now ? time : time - days(1)) > since;
  });
  if (letters == 0) return;  // and the account stays unchanged
  account.lastEventGifts = now;
  if (isRunning(account, EventList::PUSH)) account.send(RecordTypes::Place::EventPush, rewards::news(int(letters)));
}

std::int64_t secondsLeft(const MessageData& mail) { return std::int64_t(toSeconds(endOf(mail) - Date::utcNow())); }

void beginSuperPass(Account& account, days length) {
  account.superPassEnd = Date::utcNow() + length;
  sendPassGift(account);
}

int attendanceDay(const Account& account) {
  return (account.school_record_info.TotalAttendance - 1) % gift::attendanceDays + 1;
}

int heroOfTheDay(const GameTables& tables) { return tables.heroes.at(std::size_t(today()) % tables.heroes.size()); }

int heroOnSale(Account& account, const GameTables& tables) {
  if (account.todaysHero.day != today()) account.todaysHero = {today(), heroFor(account, tables)};
  return account.todaysHero.hero;
}

int bossOfTheDay(const GameTables& tables, int last) {
  const int weekday = Date::utcNow().parts().weekday;
  const auto boss = std::ranges::find_if(tables.summons, [weekday](const SummonScript& each) {
    return each.dayWeek != SummonScript::RANDOM && each.dayWeek == weekday;
  });
  return boss == tables.summons.end() ? last : boss->id;
}

bool isRunning(const Account& account, int event) {
  const auto found = std::ranges::find(account.event_list, event, &EventList::id);
  return found != account.event_list.end() && Date::utcNow() <= parseDate(found->e_t, Zone::Utc);
}

void handOutWorldMissions(Account& account, const GameTables& tables) {
  account.worldMissions.resize(std::size(mission::giverStages));
  for (std::size_t slot = 0; slot < account.worldMissions.size(); ++slot) {
    WorldMission& mission = account.worldMissions[slot];
    if (mission.i != 0 || mission.r || !account.stage(mission::giverStages[slot]).stage_reward) continue;
    std::vector<int> ids;
    for (const WorldMissionScript& row : tables.worldMissions)
      if (row.npc == int(slot) + 1) ids.push_back(row.id);
    if (!ids.empty()) mission.i = ids[std::size_t(weekOf(account.day)) % ids.size()];
  }
}
