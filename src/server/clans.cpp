/*
 * Keeps the clans in a store, and works out their weekly missions and attendances. Callers get
 * copies, so a change lasts only once it is saved. A new week begins when `of` first finds a clan
 * whose week isn't the current one; no timer does it. Mission progress isn't counted battle by
 * battle: it is the difference between the members' total battles now and the totals noted when
 * the week began or they joined.
 */
#include "server/clans.h"

#include "community/clan/clan_data.h"
#include "server/calendar.h"
#include "server/game_server.h"
#include "server/rivals.h"

using namespace engine;

namespace {

constexpr const char* houseClan = "Marginalia";

bool lists(const std::vector<Clan::Member>& members, const std::string& nickname) {
  return std::ranges::find(members, nickname, &Clan::Member::nickname) != members.end();
}

int dayOfWeek() { return (Date::utcNow().parts().weekday + 6) % 7; }  // Monday is 0

}  // namespace

bool Clan::hasMember(const std::string& nickname) const { return lists(members, nickname); }
bool Clan::isAskedBy(const std::string& nickname) const { return lists(waiting, nickname); }

// Founds the house clan if the store is empty. The game's tables and rivals must be loaded by
// then, because founding a clan looks up both.
Clans::Clans(const GameServer& game) : game_(game), store_(game.data / "clans") {
  if (!store_.all().empty()) return;
  Clan house = found(houseClan, game.rivals.at(rivalsOfTheHouseClan - 1).nickname);
  house.isOpen = true;
  // The master is one of these rivals and was admitted by `found`, so the check keeps him from
  // being listed twice.
  for (const Account& rival : std::span(game.rivals).first(rivalsOfTheHouseClan))
    if (!house.hasMember(rival.nickname)) admit(house, rival.nickname);
  save(house);
}

// Sorts by founding order. Doesn't begin a new week, so a clan may still show the values of an
// earlier one.
std::vector<Clan> Clans::all() const {
  std::vector<Clan> clans;
  for (const auto& [key, clan] : store_.all()) clans.push_back(clan);
  std::ranges::sort(clans, {}, &Clan::seq);
  return clans;
}

// Finds the clan that the player belongs to or has asked to join, whichever the store lists first.
std::optional<Clan> Clans::of(const std::string& nickname) {
  for (const auto& [key, stored] : store_.all()) {
    if (!stored.hasMember(nickname) && !stored.isAskedBy(nickname)) continue;
    Clan clan = stored;
    if (clan.week != weekOf(today())) {
      beginWeek(clan);
      // Saving changes the store during the loop over it. That works only because the function
      // returns right after, with its own copy.
      save(clan);
    }
    return clan;
  }
  return std::nullopt;
}

std::string Clans::nameOf(const std::string& nickname) const {
  for (const auto& [key, clan] : store_.all())
    if (clan.hasMember(nickname)) return clan.name;
  return "";
}

// Takes the highest number plus one: after 1 and 4 comes 5. The clan isn't stored yet, so the
// caller has to save it before founding another, or both get the same number.
Clan Clans::found(const std::string& name, const std::string& master) const {
  Clan clan;
  for (const auto& [key, other] : store_.all()) clan.seq = std::max(clan.seq, other.seq);
  ++clan.seq;
  clan.name = name;
  clan.master = master;
  // Must come before admit, which notes the master's battles for the mission chosen here.
  beginWeek(clan);
  admit(clan, master);
  return clan;
}

void Clans::admit(Clan& clan, const std::string& nickname) const {
  require(clan.members.size() < ClanData::CLAN_JOIN_COUNT_MAX, Error::ClanFull);
  // Notes the battles so far, so that a newcomer adds nothing to the progress at first. Duplicates
  // aren't checked here.
  clan.members.push_back({nickname, Date::utcNow(), battlesOf(nickname, clan)});
}

void Clans::erase(const Clan& clan) {
  store_.erase(std::to_string(clan.seq));
  // Runs after the removal, so `clan` must not refer to the store's own entry.
  if (whenErased) whenErased(clan);
}

// The missions take turns.
void Clans::beginWeek(Clan& clan) const {
  const Rows<ClanMissionScript>& missions = game_.tables.clanMissions;
  clan.week = weekOf(today());
  // With 5 missions, week 2931 takes the one at index 1. The table must not be empty. The mission
  // has to be set before the members' battles are noted below, as it decides which battles count.
  clan.mission = missions[std::size_t(clan.week) % missions.size()].id;
  clan.attendances = 0;
  clan.lastAttended.clear();
  clan.tookAttendanceReward.clear();
  clan.tookMissionReward.clear();
  for (Clan::Member& member : clan.members) member.battlesBefore = battlesOf(member.nickname, clan);
}

// The rivals of the house attend every day.
int Clans::attendances(const Clan& clan) const {
  const auto isMember = [&](const Account& rival) { return clan.hasMember(rival.nickname); };
  // Their attendance is calculated, not stored: on a Wednesday, 4 such members add 4 * 3 = 12.
  return clan.attendances + int(std::ranges::count_if(game_.rivals, isMember)) * (dayOfWeek() + 1);
}

int Clans::missionProgress(const Clan& clan) const {
  int battles = 0;
  // A member with 120 battles now and 100 before adds 20. Whoever leaves the clan takes their
  // share of the progress along.
  for (const Clan::Member& member : clan.members) battles += battlesOf(member.nickname, clan) - member.battlesBefore;
  return battles;
}

int Clans::battlesOf(const std::string& nickname, const Clan& clan) const {
  const Account* const player = game_.findPlayer(nickname);
  const ClanMissionScript* const mission = game_.tables.clanMissions.find(clan.mission);
  if (!player || !mission) return 0;
  const RecordInfo& record = player->record_info;
  // The first positive goal decides which total is used, and summon battles are what remains.
  // These totals aren't reset daily, so differences over a week hold.
  if (mission->total_world > 0) return record.TotalWorld + record.TotalWorldChallenge;
  if (mission->total_league > 0) return record.TotalLeague;
  return mission->total_defence > 0 ? record.TotalDefence : record.TotalSummon;
}
