#include "server/community/conquest_games.h"

#include <utility>

#include "modes/war_island/conquest/conquest_script.h"
#include "rules/conquest.h"
#include "rules/errors.h"
#include "server/battle_report.h"
#include "server/community/conquest_accounts.h"
#include "server/foes.h"
#include "server/game_server.h"

using namespace Net::WebSocket;

namespace {

constexpr auto channel = SocketServer::Channel::Conquest;
constexpr std::size_t longestLog = 2 << 20;  // bytes, once unpacked; a stronghold's five rounds take 300 KB

int foesAt(const GameServer& server, int stage) {
  const ConquestScript& row = server.tables.conquest.named(stage);
  if (row.stage_kind == ConquestScript::NAMED) return 1;
  return countOf(row.stage_kind == ConquestScript::CONTROL ? foesOfStronghold(server.tables, conquest::strongholdRounds)
                                                           : foesOn(server, row.map_name + "-challenge_1"));
}

}  // namespace

void ConquestGames::begin(ConquestRoom& room) const {
  room.game.emplace(server_.tables, dice_, room.rank);
  room.lastTime = server_.stopwatch();
  for (const std::string& nickname : room.members)
    room.game->enter(nickname, !server_.hasAccount(nickname), room.away.contains(nickname));
  tell(room);
}

void ConquestGames::advanceTime(ConquestRoom& room) {
  const double now = server_.stopwatch();
  room.game->advanceTime(now - std::exchange(room.lastTime, now));
  if (room.told != room.game->changes()) tell(room);
  if (!room.game->isOver()) return;
  for (const std::string& nickname : std::exchange(room.members, {}))
    if (server_.hasAccount(nickname)) payInFull(room, nickname);
}

void ConquestGames::tell(ConquestRoom& room) const {
  remember(room);
  room.told = room.game->changes();
  ConquestGame news;
  news.game = room.game->describe();
  room.tell(sockets_, news);
  // A battle's stars can still grow when others finish theirs on the same stage.
  for (auto& [nickname, report] : room.gains) {
    if (!room.game->find(nickname)) continue;
    const ConquestGameData::Gain now = room.game->gainOf(nickname);
    if (std::exchange(report.gain, now) != now) sockets_.tell(channel, SocketServer::only(nickname), report);
  }
}

// Stores in the accounts what the players would get for leaving now, in case the server stops.
void ConquestGames::remember(const ConquestRoom& room) const {
  for (const std::string& nickname : room.members) {
    if (!server_.hasAccount(nickname)) continue;  // a rival
    RunningConquest game = *room.game;
    game.endUnreported(nickname);
    accounts_.remember(nickname, game.shareOf(*game.find(nickname)));
  }
}

// ---- Players and their battles

void ConquestGames::comeBack(ConquestRoom& room, const Peer& peer, bool fights) const {
  room.game->setAway(peer.nickname, false);
  const bool isNewStart = room.tickets[peer.nickname] != peer.ticket;
  if (isNewStart)
    room.game->endUnreported(peer.nickname);  // a restart of the client has broken the battle off
  else if (!fights)
    room.game->takeBack(peer.nickname);  // the connection broke before the client knew of the battle
  // Others can have finished their battles meanwhile, so that this player's last one has gained more.
  const auto report = room.gains.find(peer.nickname);
  if (report == room.gains.end()) return;
  report->second.gain = room.game->gainOf(peer.nickname);
  peer.send(report->second);
}

void ConquestGames::beginBattle(ConquestRoom& room, const Peer& peer, int stage) const {
  room.game->begin(peer.nickname, stage);
  room.tickets[peer.nickname] = peer.ticket;
  room.gains.erase(peer.nickname);
  ConquestBattle start;
  start.stage = stage;
  peer.send(start);
  tell(room);
}

void ConquestGames::setDamage(ConquestRoom& room, const Peer& peer, const std::vector<int>& damage) const {
  room.game->setDamage(peer.nickname, damage);
  remember(room);
}

void ConquestGames::endBattle(ConquestRoom& room, const Peer& peer, const std::string& packedLog,
                              const std::vector<int>& damage) const {
  if (const auto known = room.gains.find(peer.nickname); known != room.gains.end()) return peer.send(known->second);
  const std::optional<std::string> log = BattleReport::unpack(packedLog, longestLog);
  const auto report = log ? BattleReport::read(*log, server_.tables) : std::nullopt;
  if (!report) {
    room.game->endUnreported(peer.nickname);
    return peer.refuse(ConquestBattleEnd::Name(), Error::ForgedPacket);
  }
  const int foes = foesAt(server_, room.game->stageOf(peer.nickname));
  const RunningConquest::Outcome outcome = room.game->end(peer.nickname, *report, damage, foes);
  if (!outcome.isVoid) accounts_.countBattle(peer.nickname, room.rank, outcome.won);
  tell(room);  // first, because the client shows the result on the stage's current state
  ConquestBattleEnd& reply = room.gains[peer.nickname];
  reply.gain = room.game->gainOf(peer.nickname);
  peer.send(reply);
}

void ConquestGames::takeBackBattle(ConquestRoom& room, const Peer& peer) const {
  room.game->takeBack(peer.nickname);
  if (room.told != room.game->changes()) tell(room);
}

void ConquestGames::signal(ConquestRoom& room, const Peer& peer, int stage, ConquestGameData::SignalKind kind) const {
  room.game->giveSignal(peer.nickname, stage, kind);
  tell(room);
}

void ConquestGames::buyPoints(ConquestRoom& room, const Peer& peer) const {
  ConquestActionPoint bought;
  bought.c_gold = room.game->priceOfPoints(peer.nickname);
  accounts_.pay(peer.nickname, bought.c_gold);
  room.game->fillPoints(peer.nickname);
  peer.send(bought);
  tell(room);
}

// ---- The end of a game

// Pays a player who leaves. If the game is won, it only waits for the last reports, so the player is paid in full.
int ConquestGames::payLeaver(ConquestRoom& room, const std::string& nickname) {
  room.game->endUnreported(nickname);  // so that the damage known so far is paid, too
  if (!room.game->isWon()) return accounts_.payLeaver(nickname, *room.game, room.away.contains(nickname));
  if (server_.hasAccount(nickname)) payInFull(room, nickname);
  return 0;
}

void ConquestGames::payInFull(const ConquestRoom& room, const std::string& nickname) {
  accounts_.settle(nickname, *room.game);
  forgetEnding(nickname);
  auto& [result, gain, isTold] = endings_[nickname].emplace();
  // The battle can have been decided without its report, if the connection was lost. The report still comes then.
  if (room.game->find(nickname)->hasResult) gain.emplace().gain = room.game->gainOf(nickname);
  result.won = room.game->isWon();
  result.reward = result.won && room.game->find(nickname)->battles > 0 ? 2 : 1;
  result.game = room.game->describe();
  deliver(nickname, false);
}

void ConquestGames::forgetEnding(const std::string& nickname) {
  std::optional<Ending>& ending = endings_[nickname];
  server_.database.protect(ending);
  ending.reset();
}

const ConquestBattleEnd* ConquestGames::lastGain(const std::string& nickname) const {
  const auto over = endings_.find(nickname);
  return over != endings_.end() && over->second && over->second->gain ? &*over->second->gain : nullptr;
}

// If the client still awaits the result, it is sent again, after the gain of the player's last battle: the latest news
// of both can have been lost on a broken connection.
void ConquestGames::deliver(const std::string& nickname, bool isAwaited) {
  const auto ending = endings_.find(nickname);
  if (ending == endings_.end() || !ending->second || !sockets_.isOn(channel, nickname)) return;
  server_.database.protect(ending->second);
  auto& [result, gain, isTold] = *ending->second;
  if (isTold && !isAwaited) return;
  if (!std::exchange(isTold, true)) accounts_.handOver(nickname, result);
  if (isAwaited && gain) sockets_.tell(channel, SocketServer::only(nickname), *gain);
  sockets_.tell(channel, SocketServer::only(nickname), result);
}
