// Requests that change line-ups, formations and chain attacks.
#include "data/player/lineup_requests.h"
#include "core/base/id_list.h"
#include "rules/errors.h"
#include "rules/levels.h"
#include "server/account.h"
#include "server/contains.h"
#include "server/game_server.h"
#include "server/requests.h"

using Call = GameServer::Call;
using Kind = lineup::Kind;

namespace {

Kind kindOf(const Call& call) {
  const int kind = call.number("kind");
  require(kind >= 0 && kind < lineup::MAX, Error::BadRequest);
  return Kind(kind);
}

// Reads hero ids, 0 for an empty place. Refuses unless there are exactly `count` places, with no hero in two of them.
std::vector<int> placesIn(const std::string& text, std::size_t count) {
  const std::vector<int> ids = splitIds(text).value_or(std::vector<int>());
  const auto isOnce = [&](int id) { return id == 0 || std::ranges::count(ids, id) == 1; };
  require(ids.size() == count && std::ranges::all_of(ids, isOnce), Error::BadRequest);
  return ids;
}

// Sets the chain attack of the line-up in use and returns it. It is cleared if one of its heroes isn't in the line-up.
std::string setChainAttack(Account& account, Kind kind, const std::string& text) {
  const std::vector<int> ids = placesIn(text, lineup::chainMembers);
  const Kind used = account.lineupInUse(kind);
  const bool fits = std::ranges::all_of(ids, [&](int id) { return id == 0 || contains(account.lineup(used), id); });
  return account.l_chain_attack.at(used) = fits ? joinIds(ids) : lineup::noChainAttack;
}

void setLineup(const Call& call, HeroSetLineup& reply) {
  Account& account = call.account();
  reply.kind = kindOf(call);
  const std::vector<int> ids = placesIn(call.text("lineup"), lineup::members);
  for (const int id : ids) {
    if (id == 0) continue;
    require(account.findHero(id), Error::HeroNotOwned);
    require(!account.isExploring(id), Error::HeroBusy);
  }
  account.beginOwnLineup(reply.kind);
  account.lineup(reply.kind) = ids;
  std::tie(reply.member1, reply.member2, reply.member3, reply.member4, reply.member5) =
      std::tie(ids[0], ids[1], ids[2], ids[3], ids[4]);
  reply.chain_attack = setChainAttack(account, reply.kind, call.text("chain_attack"));
}

// Each grade of sync opens another formation.
void setFormation(const Call& call, HeroSetFormation& reply) {
  Account& account = call.account();
  reply.kind = kindOf(call);
  reply.formation = call.number("formation");
  require(reply.formation >= 0, Error::BadRequest);
  require(reply.formation <= level::syncGrade(account.exp), Error::Locked);
  account.beginOwnLineup(reply.kind);
  account.l_formation.at(reply.kind) = reply.formation;
}

void setOneChainAttack(const Call& call, HeroSetChainAttack& reply) {
  reply.kind = kindOf(call);
  call.account().beginOwnLineup(reply.kind);
  reply.chain_attack = setChainAttack(call.account(), reply.kind, call.text("chain_attack"));
}

void setAllChainAttacks(const Call& call, HeroSetAllChainAttack& reply) {
  ChainAttack sets;
  require(!engine::fromJson(call.text("chain_attack"), sets), Error::BadRequest);
  for (int kind = 0; kind < lineup::MAX; ++kind) {
    std::string& set = sets.of(Kind(kind));
    set = setChainAttack(call.account(), Kind(kind), set);
  }
  reply.chain_attack = sets;
}

}  // namespace

void registerLineupRequests(GameServer& game) {
  game.answer<HeroSetLineup>(setLineup);
  game.answer<HeroSetFormation>(setFormation);
  game.answer<HeroSetChainAttack>(setOneChainAttack);
  game.answer<HeroSetAllChainAttack>(setAllChainAttacks);
}
