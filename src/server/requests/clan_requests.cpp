#include <algorithm>

#include "community/clan/clan_mission_script.h"
#include "community/clan/clan_requests.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/base/utf16.h"
#include "rules/clans.h"
#include "rules/errors.h"
#include "rules/text_lengths.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/community/community_requests.h"
#include "server/game_server.h"
#include "server/letters.h"
#include "server/sign_in.h"

using namespace engine;
using Call = GameServer::Call;

namespace {

constexpr std::size_t clansOfAPage = 10;
constexpr int attendanceGold = 5000, missionSuperBalls = 1;

std::string now() { return serverTime(Date::utcNow()); }
Clans& clans(const Call& call) { return *call.game.clans; }

Clan ownClan(const Call& call) {
  const std::optional<Clan> clan = clans(call).of(call.nickname());
  require(clan && clan->hasMember(call.nickname()), Error::NotInClan);
  return *clan;
}

Clan ledClan(const Call& call) {
  Clan clan = ownClan(call);
  require(clan.master == call.nickname(), Error::NotMaster);
  return clan;
}

template <class Value>
Clan clanWith(const Call& call, Value Clan::* field, const Value& value) {
  const std::vector<Clan> all = clans(call).all();
  const auto clan = std::ranges::find(all, value, field);
  require(clan != all.end(), Error::NotFound);
  return *clan;
}

void removeMember(std::vector<Clan::Member>& members, const std::string& nickname) {
  require(std::erase_if(members, [&](const Clan::Member& one) { return one.nickname == nickname; }) > 0,
          Error::UnknownPlayer);
}

// Removes a player from the clan's members or applicants. A removed rival never comes back, and no other rival comes
// for a day.
void turnAway(const Call& call, Clan& clan, std::vector<Clan::Member>& from) {
  removeMember(from, call.text("nickname"));
  if (call.game.hasAccount(call.text("nickname"))) return;
  clan.turnedAway.push_back(call.text("nickname"));
  clan.nextRival = Date::utcNow() + restAfterTurningAway;
}

// ---- Showing clans

// Returns the clan's greeting. A clan of the server's own has one in the caller's language, as long as a rival leads
// it and no player has written another.
std::string greetingOf(const Call& call, const Clan& clan) {
  const auto& ofHouse = call.game.tables.words.clanGreetings;
  const std::size_t place = std::size_t(clan.seq - 1);
  const bool isOfHouse = place < ofHouse.size() && !call.game.hasAccount(clan.master);
  return clan.greeting.empty() && isOfHouse ? inLanguageOf(call.account(), ofHouse[place]) : clan.greeting;
}

ListedClan listed(const Call& call, const Clan& clan) {
  return {clan.seq,
          clan.name,
          clan.master,
          greetingOf(call, clan),
          int(clan.members.size()),
          clan.isOpen,
          clan.isAskedBy(call.nickname())};
}

void list(const Call& call, ClanList& reply) {
  if (const std::optional<Clan> own = clans(call).of(call.nickname())) reply.my_clan = listed(call, *own);
  const std::int64_t last = parseLong(call.text("num")).value_or(0);
  for (const Clan& clan : clans(call).all())
    if (clan.seq > last && reply.list.size() < clansOfAPage) reply.list.push_back(listed(call, clan));
}

void inform(const Call& call, ClanInfo& reply) {
  Clan clan = ownClan(call);
  reply.my_clan = OwnClan{.seq = clan.seq,
                          .name = clan.name,
                          .master_nickname = clan.master,
                          .user_count = int(clan.members.size()),
                          .u_a_c = clan.lastAttended[call.nickname()] == today(),
                          .a_c = clans(call).attendances(clan),
                          .a_c_r = call.account().clanAttendanceWeek == clan.week,
                          .mission_id = clan.mission,
                          .mission_count = clans(call).missionProgress(clan),
                          .m_r = call.account().clanMissionWeek == clan.week,
                          .visible = clan.isOpen};
  for (const Clan::Member& member : clan.members) {
    const Account* const player = call.game.findPlayer(member.nickname);
    if (!player) continue;
    const lineup::Kind kind = player->lineupInUse(lineup::FRIENDLY);
    reply.user_list.push_back({player->nickname, player->l_formation.at(kind), player->l_chain_attack.at(kind),
                               player->lineup(kind), player->skins(kind)});
  }
}

// Returns the player's last login. Rivals log in every day at the same time.
Date lastSeen(const Call& call, const Account& player) {
  if (call.game.hasAccount(player.nickname)) return std::max(player.lastLogin, player.created);
  return player.lastLogin + std::chrono::floor<std::chrono::days>(Date::utcNow() - player.lastLogin);
}

// Describes a member or an applicant, with the hero of the highest rank.
ClanIntroduce::MemberData introduced(const Call& call, const Account& player, Date since) {
  ClanIntroduce::HeroInfo best;
  for (const HeroInfo& hero : player.hero_info)
    if (best.id == 0 || hero.r > best.rank) best = {hero.id, hero.r, hero.t};
  return {.nickname = player.nickname,
          .exp = player.exp,
          .join_date = serverTime(since),
          .last_login = serverTime(std::max(lastSeen(call, player), since)),
          .l_world = player.l_world,
          .l_league = player.l_league,
          .l_defence = player.l_defence,
          .l_summon = player.l_summon,
          .l_conquest = player.l_conquest,
          .l_competition = player.l_competition,
          .s_world = player.skins(lineup::WORLD),
          .s_league = player.skins(lineup::LEAGUE),
          .s_defence = player.skins(lineup::DEFENCE),
          .s_summon = player.skins(lineup::SUMMON),
          .s_conquest = player.skins(lineup::CONQUEST),
          .s_competition = player.skins(lineup::COMPETITION),
          .hero_info = best};
}

void introduce(const Call& call, ClanIntroduce& reply) {
  const std::optional<Clan> own = clans(call).of(call.nickname());
  const Clan clan = own && own->name == call.text("name") ? *own : clanWith(call, &Clan::name, call.text("name"));
  const auto describe = [&](const std::vector<Clan::Member>& members) {
    std::vector<ClanIntroduce::MemberData> all;
    for (const Clan::Member& member : members)
      if (const Account* const player = call.game.findPlayer(member.nickname))
        all.push_back(introduced(call, *player, std::min(member.since, Date::utcNow())));
    return all;
  };
  reply.clan = IntroducedClan{clan.seq, clan.master, clan.name, int(clan.members.size()), clan.isOpen};
  reply.user_list = describe(clan.members);
  // The master sees all applicants, other callers only themselves.
  std::vector<Clan::Member> waiting = clan.waiting;
  if (clan.master != call.nickname())
    std::erase_if(waiting, [&](const Clan::Member& applicant) { return applicant.nickname != call.nickname(); });
  reply.wait_user_list = describe(waiting);
}

// ---- Joining and leaving

void requireNoClan(const Call& call) {
  require(!clans(call).of(call.nickname()) && !clans(call).isInUnreadable(call.nickname()), Error::InClan);
}

void foundClan(const Call& call, ClanCreate& reply) {
  const std::string name = call.text("name");
  requireNoClan(call);
  require(isName(name), Error::BadName);
  require(!clans(call).isInUnreadable(name), Error::NameTaken);
  for (const Clan& other : clans(call).all()) require(other.name != name, Error::NameTaken);
  call.account().pay(Goods().AddGold(clan::price));
  Clan clan = clans(call).found(name, call.nickname());
  clan.isOpen = sameIgnoringCase(call.text("visible"), "true");
  clans(call).save(clan);
  reply.name = name;
  reply.visible = clan.isOpen;
  reply.create_date = now();
}

void join(const Call& call, ClanJoin& reply) {
  requireNoClan(call);
  Clan clan = clanWith(call, &Clan::seq, call.number("seq"));
  if (clan.isOpen)
    clans(call).admit(clan, call.nickname());
  else
    clan.waiting.push_back({call.nickname(), Date::utcNow()});
  clans(call).save(clan);
  reply.name = clan.name;
  reply.visible = clan.isOpen;
  reply.join_time = now();
}

void cancelJoin(const Call& call, ClanJoinCancel& reply) {
  std::optional<Clan> clan = clans(call).of(call.nickname());
  require(clan && clan->isAskedBy(call.nickname()), Error::NotFound);
  removeMember(clan->waiting, call.nickname());
  clans(call).save(*clan);
  reply.join_cancel_time = now();
}

void leave(const Call& call, ClanSecession&) {
  Clan clan = ownClan(call);
  require(clan.master != call.nickname(), Error::MasterMustStay);
  removeMember(clan.members, call.nickname());
  clans(call).save(clan);
}

// ---- The master's decisions

template <class T>
void registerMasterRequest(GameServer& game, void (*decide)(const Call& call, Clan& clan, T& reply)) {
  game.answer<T>([decide](const Call& call, T& reply) {
    Clan clan = ledClan(call);
    decide(call, clan, reply);
    clans(call).save(clan);
  });
}

void letIn(const Call& call, Clan& clan, ClanAccept& reply) {
  reply.nickname = call.text("nickname");
  reply.accept_time = now();
  removeMember(clan.waiting, reply.nickname);
  clans(call).admit(clan, reply.nickname);
}

void reject(const Call& call, Clan& clan, ClanReject& reply) {
  reply.nickname = call.text("nickname");
  reply.reject_time = now();
  turnAway(call, clan, clan.waiting);
}

void exile(const Call& call, Clan& clan, ClanExile& reply) {
  require(call.text("nickname") != clan.master, Error::MasterMustStay);
  turnAway(call, clan, clan.members);
  reply.deconstruction_time = now();
}

void mandate(const Call& call, Clan& clan, ClanMandate& reply) {
  require(clan.hasMember(call.text("nickname")), Error::UnknownPlayer);
  reply.nickname = clan.master = call.text("nickname");
  reply.accept_time = now();
}

void changeGreeting(const Call& call, Clan& clan, ClanChangeMsg& reply) {
  require(utf16Length(call.text("msg")) <= text_length::longestClanGreeting, Error::BadRequest);
  reply.msg = clan.greeting = call.text("msg");
}

void changeType(const Call& call, Clan& clan, ClanChangeType& reply) {
  reply.visible = clan.isOpen = sameIgnoringCase(call.text("visible"), "true");
  if (clan.isOpen) clans(call).answerApplicants(clan);
}

void dissolve(const Call& call, ClanDeconstruction& reply) {
  clans(call).erase(ledClan(call));
  reply.deconstruction_time = now();
}

// ---- Attendance and mission

void attend(const Call& call, ClanAttendance&) {
  Clan clan = ownClan(call);
  require(std::exchange(clan.lastAttended[call.nickname()], today()) != today(), Error::AlreadyTaken);
  ++clan.attendances;
  clans(call).save(clan);
}

// Pays a weekly clan reward once per player and week, even after a change of clan.
void takeOnceAWeek(const Call& call, int& lastWeek, const Goods& reward) {
  const int week = weekOf(today());
  require(std::exchange(lastWeek, week) != week, Error::AlreadyTaken);
  call.account().gain(reward, call.game.tables);
}

void rewardAttendance(const Call& call, ClanAttendanceReward& reply) {
  require(clans(call).attendances(ownClan(call)) >= clan::attendanceGoal, Error::NotReached);
  takeOnceAWeek(call, call.account().clanAttendanceWeek, Goods().AddGold(attendanceGold));
  reply.r_gold = attendanceGold;
}

void rewardMission(const Call& call, ClanMissionReward& reply) {
  const Clan clan = ownClan(call);
  const int goal = call.game.tables.clanMissions.named(clan.mission).GetClanMissionCount();
  require(clans(call).missionProgress(clan) >= goal, Error::NotReached);
  takeOnceAWeek(call, call.account().clanMissionWeek, Goods().AddBallSuper(missionSuperBalls));
  reply.r_ball_super = missionSuperBalls;
}

}  // namespace

void registerClanRequests(GameServer& game) {
  game.answer<ClanList>(list);
  game.answer<ClanInfo>(inform);
  game.answer<ClanIntroduce>(introduce);

  game.answer<ClanCreate>(foundClan);
  game.answer<ClanJoin>(join);
  game.answer<ClanJoinCancel>(cancelJoin);
  game.answer<ClanSecession>(leave);

  registerMasterRequest(game, letIn);
  registerMasterRequest(game, reject);
  registerMasterRequest(game, exile);
  registerMasterRequest(game, mandate);
  registerMasterRequest(game, changeGreeting);
  registerMasterRequest(game, changeType);
  game.answer<ClanDeconstruction>(dissolve);

  game.answer<ClanAttendance>(attend);
  game.answer<ClanAttendanceReward>(rewardAttendance);
  game.answer<ClanMissionReward>(rewardMission);
}
