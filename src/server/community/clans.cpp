#include "server/community/clans.h"

#include "community/clan/clan_mission_script.h"
#include "engine/base/bytes.h"
#include "engine/base/number.h"
#include "rules/clans.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/contains.h"
#include "server/game_server.h"
#include "server/keep.h"
#include "server/rivals.h"

using namespace engine;

namespace {

// Rivals in a player's clan. They reach the goal of attendance with a single player, some days before the week ends.
constexpr std::size_t rivalsOfAClan = 9;

struct RivalClan {
  const char* name;
  bool isOpen;
  std::size_t size;
};
constexpr RivalClan rivalClans[] = {{"Marginalia", true, rivalsInFirstClan},
                                    {"Endpapers", false, 16},
                                    {"Paperweights", true, 24},
                                    {"Palimpsest", false, 9},
                                    {"Inkwell", true, rivalsOfAClan}};
constexpr std::chrono::seconds rivalsPause(20);  // until a rival answers an application, or until the next one joins
// Days that a single rival would need for a mission. The last tenth of a mission is left to the players.
constexpr int rivalDaysOfAMission = 60;

bool lists(const std::vector<Clan::Member>& members, const std::string& nickname) {
  return std::ranges::find(members, nickname, &Clan::Member::nickname) != members.end();
}

bool hasRoom(const Clan& clan) { return clan.members.size() < clan::mostMembers; }
// When somebody has joined or applied. A later date than now is from a clock that was ahead, and counts as long ago.
Date sinceOf(const Clan::Member& one) { return one.since > Date::utcNow() ? Date() : one.since; }
bool isDue(const Clan::Member& newcomer) { return Date::utcNow() - sinceOf(newcomer) >= rivalsPause; }

int dayOfWeek() { return (Date::utcNow().parts().weekday + 6) % 7; }  // Monday is 0

}  // namespace

bool Clan::hasMember(const std::string& nickname) const { return lists(members, nickname); }
bool Clan::isAskedBy(const std::string& nickname) const { return lists(waiting, nickname); }

Clans::Clans(const GameServer& game) : game_(game), store_(game.database, "clans") {
  if (!store_.all().empty() || !store_.unreadable().empty()) return;
  game.database.transact([&] {
    std::span<const Account> free = game.rivals;
    for (const RivalClan& house : rivalClans) {
      foundForRivals(house.name, house.isOpen, free.first(house.size));
      free = free.subspan(house.size);
    }
  });
}

void Clans::foundForRivals(const std::string& name, bool isOpen, std::span<const Account> rivals) {
  Clan clan = found(name, rivals.back().nickname);
  clan.isOpen = isOpen;
  for (const Account& rival : rivals.first(rivals.size() - 1)) admit(clan, rival.nickname);
  // Makes the clan look as if one member had joined each week, the master first.
  for (int week = int(clan.members.size()); Clan::Member & member : clan.members)
    member.since = member.since - std::chrono::days(7 * week--) + std::chrono::minutes(crc32(member.nickname) % 1440);
  save(clan);
}

std::vector<Clan> Clans::all() const {
  std::vector<Clan> clans;
  for (const auto& [key, clan] : store_.all()) clans.push_back(clan);
  std::ranges::sort(clans, {}, &Clan::seq);
  return clans;
}

std::optional<Clan> Clans::of(const std::string& nickname) const {
  for (const auto& [key, clan] : store_.all())
    if (clan.hasMember(nickname) || clan.isAskedBy(nickname)) return clan;
  return std::nullopt;
}

bool Clans::isInUnreadable(const std::string& name) const {
  return std::ranges::any_of(store_.unreadable(), [written = toJson(name)](const auto& entry) {
    return entry.second.find(written) != std::string::npos;
  });
}

void Clans::advanceTime() {
  const auto second = std::int64_t(Date::utcNow().toUnix());
  if (std::exchange(lastSecond_, second) == second) return;
  std::vector<std::string> free = freeRivals();
  for (const auto& [key, stored] : store_.all()) {
    Clan clan = stored;
    const bool isNewWeek = clan.week != weekOf(today()), isLedByRival = isRival(clan.master);
    if (isNewWeek) beginWeek(clan);
    const bool isAnswered = (isLedByRival || clan.isOpen) && answerApplicants(clan);
    const bool hasRivalCome = !isLedByRival && sendRivals(clan, free);
    if (isNewWeek || isAnswered || hasRivalCome) save(clan);
  }
}

std::string Clans::nameOf(const std::string& nickname) const {
  for (const auto& [key, clan] : store_.all())
    if (clan.hasMember(nickname)) return clan.name;
  return "";
}

Clan Clans::found(const std::string& name, const std::string& master) const {
  Clan clan;
  for (const auto& [key, other] : store_.all()) clan.seq = std::max(clan.seq, other.seq);
  for (const auto& [key, text] : store_.unreadable()) clan.seq = std::max(clan.seq, parseInt(key).value_or(0));
  ++clan.seq;
  clan.name = name;
  clan.master = master;
  beginWeek(clan);
  admit(clan, master);
  return clan;
}

void Clans::admit(Clan& clan, const std::string& nickname) const {
  require(hasRoom(clan), Error::ClanFull);
  clan.members.push_back({nickname, Date::utcNow(), battlesOf(nickname, clan)});
}

void Clans::save(const Clan& clan) {
  const std::string key = std::to_string(clan.seq);
  const Clan* const before = store_.find(key);
  const std::vector<Clan::Member> former = before ? before->members : clan.members;
  store_.save(key, clan);
  for (const Clan::Member& member : former)
    if (whenLeft && !clan.hasMember(member.nickname)) whenLeft(clan, member.nickname);
  for (const Clan::Member& member : clan.members)
    if (whenJoined && std::ranges::count(former, member.nickname, &Clan::Member::nickname) == 0)
      whenJoined(clan, member.nickname);
}

void Clans::erase(const Clan& clan) {
  store_.erase(std::to_string(clan.seq));
  if (whenErased) whenErased(clan);
}

// ---- Rivals

bool Clans::isRival(const std::string& nickname) const { return !game_.hasAccount(nickname); }

std::vector<std::string> Clans::freeRivals() const {
  std::set<std::string> taken;
  for (const auto& [key, clan] : store_.all())
    for (const auto* const people : {&clan.members, &clan.waiting})
      for (const Clan::Member& one : *people) taken.insert(one.nickname);
  std::vector<std::string> free;
  for (const Account& rival : game_.rivals)
    if (!taken.contains(rival.nickname) && !isInUnreadable(rival.nickname)) free.push_back(rival.nickname);
  return free;
}

int Clans::rivalsIn(const Clan& clan) const {
  return int(std::ranges::count_if(clan.members, [this](const Clan::Member& one) { return isRival(one.nickname); }));
}

// Admits applicants: at once if the clan is open, otherwise after rivalsPause. Returns whether any was admitted.
bool Clans::answerApplicants(Clan& clan) const {
  const std::size_t waiting = clan.waiting.size();
  while (!clan.waiting.empty() && (clan.isOpen || isDue(clan.waiting.front())) && hasRoom(clan)) {
    admit(clan, clan.waiting.front().nickname);
    clan.waiting.erase(clan.waiting.begin());
  }
  return clan.waiting.size() < waiting;
}

// Lets rivals join a player's clan one after another. If the clan isn't open, they apply, and the next one only comes
// after the answer. Returns whether one has come.
bool Clans::sendRivals(Clan& clan, std::vector<std::string>& free) const {
  const std::size_t people = clan.members.size() + clan.waiting.size();
  while (clan.waiting.empty() && hasRoom(clan) && rivalsIn(clan) < int(rivalsOfAClan)) {
    const Date last = clan.members.back().since, now = Date::utcNow();
    const Date arrival = std::max(last > now ? now : last + rivalsPause, clan.nextRival);
    if (arrival > now) break;
    const auto rival =
        std::ranges::find_if(free, [&](const std::string& one) { return !contains(clan.turnedAway, one); });
    if (rival == free.end()) break;
    if (clan.isOpen) {
      admit(clan, *rival);
      clan.members.back().since = arrival;
    } else {
      clan.waiting.push_back({*rival, arrival});
    }
    free.erase(rival);
  }
  return clan.members.size() + clan.waiting.size() > people;
}

// ---- The week

void Clans::rememberWeek(Clan& clan) const {
  if (clan.week == 0) return;  // a new clan
  Clan::Week& week = clan.earlier[clan.week] = {clan.attendances, clan.lastAttended, {}, {}};
  for (const Clan::Member& member : clan.members) {
    week.battlesBefore[member.nickname] = member.battlesBefore;
    week.battles[member.nickname] = battlesOf(member.nickname, clan) - member.battlesBefore;
  }
  if (clan.earlier.size() > periodsKept) clan.earlier.erase(clan.earlier.begin()->first);
}

// Begins the clan's week, with the next of the missions. If the system's clock was ahead and is right again, goes on
// with the week that it has interrupted.
void Clans::beginWeek(Clan& clan) const {
  const Rows<ClanMissionScript>& missions = game_.tables.clanMissions;
  const Clan::Week known = clan.earlier[weekOf(today())];
  const bool isBack = clan.week > weekOf(today());
  clan.earlier.erase(weekOf(today()));
  rememberWeek(clan);
  clan.week = weekOf(today());
  clan.mission = missions[std::size_t(clan.week) % missions.size()].id;
  clan.attendances = known.attendances;
  clan.lastAttended = known.lastAttended;
  for (Clan::Member& member : clan.members) {
    if (!game_.findPlayer(member.nickname)) continue;
    const int battles = battlesOf(member.nickname, clan);
    member.battlesBefore = battles;
    if (known.battles.contains(member.nickname))
      member.battlesBefore = isBack ? std::min(known.battlesBefore.at(member.nickname), battles)
                                    : battles - known.battles.at(member.nickname);
  }
  // If the system's clock was ahead, rivals would have to wait for its date.
  clan.nextRival = std::min(clan.nextRival, Date::utcNow() + restAfterTurningAway);
}

// Returns the sum of the days that the clan's rivals have been members this week, without today. They attend every day.
int Clans::rivalNights(const Clan& clan) const {
  int nights = 0;
  for (const Clan::Member& one : clan.members)
    if (isRival(one.nickname)) nights += std::clamp(today() - dayOf(sinceOf(one)), 0, dayOfWeek());
  return nights;
}
int Clans::attendances(const Clan& clan) const { return clan.attendances + rivalNights(clan) + rivalsIn(clan); }

int Clans::missionProgress(const Clan& clan) const {
  const ClanMissionScript* const mission = game_.tables.clanMissions.find(clan.mission);
  const int goal = mission ? mission->GetClanMissionCount() : 0;
  int battles = std::min(rivalNights(clan) * goal / rivalDaysOfAMission, goal * 9 / 10);
  for (const Clan::Member& member : clan.members)
    if (game_.findPlayer(member.nickname)) battles += battlesOf(member.nickname, clan) - member.battlesBefore;
  return battles;
}

int Clans::battlesOf(const std::string& nickname, const Clan& clan) const {
  const Account* const player = game_.findPlayer(nickname);
  const ClanMissionScript* const mission = game_.tables.clanMissions.find(clan.mission);
  if (!player || !mission) return 0;
  const RecordInfo& record = player->record_info;
  if (mission->total_world > 0) return record.TotalWorld + record.TotalWorldChallenge;
  if (mission->total_league > 0) return record.TotalLeague;
  return mission->total_defence > 0 ? record.TotalDefence : record.TotalSummon;
}
