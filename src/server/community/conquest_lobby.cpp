// The rooms in which parties gather for the conquest. So that a single player has company, rivals join open rooms after
// a while, accept invitations unless they are in another party, get ready soon and answer greetings. The price of
// entering is a stake until the game is over: players who leave before the game begins get it back. If the server stops
// during a game, they find at the next login what leaving would have brought, or the stake if that is more.
// Clients don't report the beginning of a game: server and clients compute it by the same rule. The game itself is in
// conquest_games.h, its costs and rewards in conquest_accounts.h.

#include "core/base/id_list.h"
#include "data/tables/macro_script.h"
#include "engine/base/number.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/community/clans.h"
#include "server/community/conquest_accounts.h"
#include "server/community/conquest_games.h"
#include "server/game_server.h"

using namespace Net::WebSocket;
using Peer = SocketServer::Peer;
using Said = SocketServer::Said;

namespace {

constexpr auto channel = SocketServer::Channel::Conquest;
constexpr std::size_t usualMembers = 3;  // rivals only fill an open room up to this size
// These times are in seconds.
constexpr int searchTime = 2;          // a client that finds no room asks again after it, and then gets a new room
constexpr double loneliness = 10;      // until a rival joins a player who is alone
constexpr double nextRival = 5;        // until the next rival joins
constexpr double rivalsDressing = 15;  // until a rival is ready
constexpr double countdown = conquest::countdownFrom + 1;
constexpr double reconnectTime = 15;  // for which a room keeps the place of a player whose connection is lost
constexpr double thinkingTime = std::chrono::duration<double>(SocketServer::thinkingTime).count();

using Room = ConquestRoom;
using Due = Room::Due;

class Lobby {
 public:
  Lobby(const SocketServer& sockets, GameServer& game) : sockets_(sockets), game_(game) {}

  // Each room is updated in a transaction of its own, so that one that can't be saved doesn't stop the others.
  void advanceTime() {
    rooms_.remove_if([](const Room& room) { return room.members.empty(); });
    for (Room& room : rooms_)
      game_.database.attempt([&] {
        game_.database.protect(room);
        advanceTime(room);
      });
  }

  // ---- Finding a room

  // Lets a player onto the channel. A player who is still in a room returns to it, and to its game; one whose game has
  // ended gets the result. Players can log in again before the server notices that their last connection is lost.
  void logIn(const Peer& peer, const Said& said) {
    stopSearching(peer.nickname);
    ConquestLogin welcome;
    if (Room* const room = find(peer.nickname)) {
      room->away.erase(peer.nickname);
      if (room->game) {
        // Who only comes to leave, because the first request was lost, has still missed a game that began meanwhile.
        if (!said.leaves) games_.comeBack(*room, peer, said.fights);
        welcome.game = room->game->describe();
      }
      welcome.info = describe(*room);
      tellRoom(*room, peer.nickname);
    } else {
      welcome.r_gold = accounts_.returnStake(peer.nickname);
      welcome.exile = banished_.contains(peer.nickname);
    }
    games_.deliver(peer.nickname, said.awaits_result);  // first, because the balance contains its gold
    welcome.standing = accounts_.standingOf(peer.nickname);
    welcome.balance = accounts_.balanceOf(peer.nickname);
    peer.send(welcome);
  }

  void create(const Peer& peer, const Said& said) { open<ConquestCreate>(peer, said.rank, said.secret); }

  void search(const Peer& peer, const Said& said) {
    const auto room = std::ranges::find_if(rooms_, [&](const Room& one) {
      return one.rank == said.rank && !one.secret && !one.members.empty() && !one.isFull() && !one.game &&
             !one.banished.contains(peer.nickname);
    });
    game_.database.protect(searching_);
    const bool hasWaited = searching_.erase(peer.nickname) > 0;
    if (room != rooms_.end()) return enter<ConquestJoin>(peer, *room);
    if (hasWaited) return open<ConquestJoin>(peer, said.rank, false);
    searching_.insert(peer.nickname);
    ConquestJoin notYet;
    notYet.average_time = searchTime;
    peer.send(notYet);
  }

  // Invites a player or a rival. The player gets the invitation through the world chat, to which every client is
  // connected; a rival joins at once.
  void invite(const Peer& peer, const Said& said) {
    Room& room = roomOf(peer.nickname);
    requireRoom(room);
    require(!room.has(said.nickname) && !find(said.nickname), Error::InParty);
    if (isRival(said.nickname)) {
      require(partiesOf(said.nickname) == 0, Error::InParty);
      return addRival(room, said.nickname);
    }
    require(sockets_.isOn(SocketServer::Channel::World, said.nickname), Error::UnknownPlayer);
    room.invited.insert(said.nickname);
    ConquestInvite invitation;
    invitation.rank = room.rank;
    invitation.sender = peer.nickname;
    invitation.receiver = said.nickname;
    sockets_.tell(SocketServer::Channel::World, SocketServer::only(said.nickname), invitation);
    peer.send(invitation);
  }

  void followInvitation(const Peer& peer, const Said& said) {
    Room& room = roomOf(said.nickname);
    require(room.invited.contains(peer.nickname), Error::NoParty);
    requireRoom(room);
    enter<ConquestInviteJoin>(peer, room);
  }

  bool hasRoom(const std::string& nickname) const { return partiesOf(nickname) > 0; }

  // ---- In the room

  void setReady(const Peer& peer, const Said& said) { getReady(roomOf(peer.nickname), peer.nickname, said.ready); }

  void setSecret(const Peer& peer, const Said& said) {
    Room& room = ledBy(peer);
    ConquestSecret change;
    change.secret = room.secret = said.secret;
    plan(room);
    room.tell(sockets_, change);
  }

  void mandate(const Peer& peer, const Said& said) {
    Room& room = ledBy(peer);
    require(room.has(said.nickname), Error::UnknownPlayer);
    ConquestMandate change;
    change.nickname = room.master = said.nickname;
    plan(room);
    room.tell(sockets_, change);
  }

  void sayPhrase(const Peer& peer, const Said& said) {
    Room& room = roomOf(peer.nickname);
    const int phrase = game_.tables.phrases.named(engine::parseInt(said.msg).value_or(0)).id;
    if (said.msg == SocketServer::greetingPhrase && !room.answerDue) room.answerDue = now() + thinkingTime;
    passPhrase(room, peer.nickname, std::to_string(phrase));
  }

  // ---- The game

  void beginBattle(const Peer& peer, const Said& said) {
    games_.beginBattle(played(roomOf(peer.nickname)), peer, said.stage);
  }

  void setDamage(const Peer& peer, const Said& said) {
    games_.setDamage(played(roomOf(peer.nickname)), peer, splitPlaces(said.damage));
  }

  void endBattle(const Peer& peer, const Said& said) {
    if (!said.fights) return games_.takeBackBattle(played(roomOf(peer.nickname)), peer);
    const ConquestBattleEnd* const gain = find(peer.nickname) ? nullptr : games_.lastGain(peer.nickname);
    if (gain) return peer.send(*gain);
    games_.endBattle(played(roomOf(peer.nickname)), peer, said.battle_log, splitPlaces(said.damage));
  }

  void signal(const Peer& peer, const Said& said) {
    games_.signal(played(roomOf(peer.nickname)), peer, said.stage, ConquestGameData::SignalKind(said.kind));
  }

  void buyPoints(const Peer& peer, const Said&) { games_.buyPoints(played(roomOf(peer.nickname)), peer); }

  // ---- Leaving the room

  void exile(const Peer& peer, const Said& said) {
    Room& room = ledBy(peer);
    require(room.has(said.nickname) && said.nickname != peer.nickname, Error::UnknownPlayer);
    ConquestExile verdict;
    verdict.exile = true;
    room.banished.insert(said.nickname);
    verdict.is_share = hasPlayed(&room, said.nickname);
    verdict.r_gold = payLeaver(&room, said.nickname);
    release<ConquestExile>(room, said.nickname);
    game_.database.protect(banished_);
    banished_.insert(said.nickname);
    verdict.standing = accounts_.standingOf(said.nickname);
    sockets_.tell(channel, SocketServer::only(said.nickname), verdict);
  }

  // There is no room any more after the end of a game.
  void exit(const Peer& peer, const Said&) {
    ConquestExit farewell;
    Room* const room = find(peer.nickname);
    farewell.is_share = hasPlayed(room, peer.nickname);
    farewell.r_gold = payLeaver(room, peer.nickname);
    if (room) release<ConquestExit>(*room, peer.nickname);
    farewell.standing = accounts_.standingOf(peer.nickname);
    peer.send(farewell);
  }

  // Handles a lost connection. The player's place is kept for a short time, or until the end of a running game.
  void disconnect(const std::string& nickname) {
    stopSearching(nickname);
    Room* const room = find(nickname);
    if (!room) return;
    room->away[nickname] = now();
    if (room->game) room->game->setAway(nickname, true);
    tellRoom(*room, nickname);
  }

  void stopSearching(const std::string& nickname) {
    game_.database.protect(searching_);
    searching_.erase(nickname);
  }

  // Removes an erased account from its room, so that the next player of that name isn't in it.
  void forget(const std::string& nickname) {
    games_.forgetEnding(nickname);
    if (Room* const room = find(nickname)) release<ConquestExit>(*room, nickname);
  }

 private:
  void advanceTime(Room& room) {
    if (isDue(room.companionComes)) sendCompanion(room);
    for (const auto& [rival, due] : std::map(room.rivalsGetReady))
      if (isDue(due)) getReady(room, rival, true);
    if (isDue(room.answerDue)) answer(room);
    if (isDue(room.gameBegins)) beginGame(room);
    if (room.game) return games_.advanceTime(room);
    for (const auto& [nickname, since] : std::map(room.away))
      if (since + reconnectTime <= now()) release<ConquestExit>(room, nickname);
  }

  // Schedules what happens next in the room. Has to be called after every change; what is scheduled already keeps its
  // time.
  void plan(Room& room) const {
    const auto keep = [this](Due& due, bool isWanted, double delay) {
      due = isWanted ? Due(due.value_or(now() + delay)) : std::nullopt;
    };
    keep(room.companionComes, !room.game && !room.secret && !room.isAllReady() && room.members.size() < usualMembers,
         room.members.size() == 1 ? loneliness : nextRival);
    keep(room.gameBegins, !room.game && room.isAllReady(), countdown);
  }

  static void requireRoom(const Room& room) {
    require(!room.game, Error::PartyPlaying);
    require(!room.isFull(), Error::PartyFull);
  }
  double now() const { return game_.stopwatch(); }
  bool isDue(const Due& time) const { return time && *time <= now(); }
  bool isRival(const std::string& nickname) const { return game_.findPlayer(nickname) && !game_.hasAccount(nickname); }

  std::ptrdiff_t partiesOf(const std::string& nickname) const {
    return std::ranges::count_if(rooms_, [&](const Room& one) { return one.has(nickname); });
  }

  // Returns the player's room, ready to be changed; nullptr if there is none. Also nullptr for rivals, who can be in
  // several rooms.
  Room* find(const std::string& nickname) {
    const auto room = std::ranges::find_if(rooms_, [&](const Room& one) { return one.has(nickname); });
    if (room == rooms_.end() || isRival(nickname)) return nullptr;
    game_.database.protect(*room);
    return &*room;
  }
  Room& roomOf(const std::string& nickname) {
    require(find(nickname), Error::NoParty);
    return *find(nickname);
  }
  Room& ledBy(const Peer& peer) {
    Room& room = roomOf(peer.nickname);
    require(room.master == peer.nickname, Error::NotMaster);
    return room;
  }

  // Returns the room with its game, which begins now if it hasn't yet: a client that sends messages of the game is
  // through with the countdown.
  Room& played(Room& room) {
    if (!room.game && room.gameBegins) beginGame(room);
    require(bool(room.game), Error::BadRequest);
    return room;
  }

  template <class Answer>
  void open(const Peer& peer, int rank, bool secret) {
    Answer answer;
    answer.c_gold = takeStake(peer.nickname, rank);
    Room& room = rooms_.emplace_back(Room{rank, secret});
    game_.database.protect(room);
    room.master = peer.nickname;
    room.members = {peer.nickname};
    plan(room);
    answer.info = describe(room);
    peer.send(answer);
  }

  template <class Answer>
  void enter(const Peer& peer, Room& room) {
    Answer answer;
    answer.c_gold = takeStake(peer.nickname, room.rank);
    game_.database.protect(room);
    room.members.push_back(peer.nickname);
    room.invited.erase(peer.nickname);
    plan(room);
    answer.info = describe(room);
    peer.send(answer);
    tellRoom(room, peer.nickname);
  }

  // Adds a rival who is strong enough for the grade and wasn't banished, if possible one who is in no other party. If
  // no rival is strong enough, none comes.
  void sendCompanion(Room& room) const {
    room.companionComes.reset();
    const auto isFit = [&room](const HeroInfo& hero) { return conquest::isStrongEnough(hero.r, hero.t, room.rank); };
    std::vector<std::string> fit;
    for (const Account& rival : game_.rivals)
      if (!room.has(rival.nickname) && !room.banished.contains(rival.nickname) &&
          std::ranges::all_of(rival.hero_info, isFit))
        fit.push_back(rival.nickname);
    if (!fit.empty()) addRival(room, std::ranges::min(fit, {}, [this](const auto& one) { return partiesOf(one); }));
  }

  void addRival(Room& room, const std::string& nickname) const {
    room.members.push_back(nickname);
    room.rivalsGetReady[nickname] = now() + rivalsDressing;
    plan(room);
    tellRoom(room, nickname);
  }

  // Sends the room to its members, but not to `except`.
  void tellRoom(const Room& room, const std::string& except) const {
    ConquestJoin change;
    change.info = describe(room);
    sockets_.tell(channel, [&](const std::string& one) { return one != except && room.has(one); }, change);
  }

  void getReady(Room& room, const std::string& nickname, bool isReady) const {
    if (isReady)
      room.ready.insert(nickname);
    else
      room.ready.erase(nickname);
    room.rivalsGetReady.erase(nickname);
    plan(room);
    ConquestReady change;
    change.nickname = nickname;
    change.ready = isReady;
    room.tell(sockets_, change);
  }

  void passPhrase(const Room& room, const std::string& nickname, const std::string& id) const {
    ConquestMacroChat phrase;
    phrase.nickname = nickname;
    phrase.msg = id;
    room.tell(sockets_, phrase);
  }

  void answer(Room& room) {
    room.answerDue.reset();
    const auto rival = std::ranges::find_if(room.members, [this](const std::string& one) { return isRival(one); });
    if (rival == room.members.end()) return;
    passPhrase(room, *rival, SocketServer::greetingPhrase);
  }

  void beginGame(Room& room) const {
    games_.begin(room);
    plan(room);
  }

  // Removes a member, and notifies the others. Without players the room is closed.
  template <class Notice>
  void release(Room& room, const std::string& nickname) {
    std::erase(room.members, nickname);
    room.ready.erase(nickname);
    room.rivalsGetReady.erase(nickname);
    room.away.erase(nickname);
    if (room.game) room.game->leave(nickname);
    const auto player = std::ranges::find_if(room.members, [this](const std::string& one) { return !isRival(one); });
    if (player == room.members.end()) return room.members.clear();
    if (room.master == nickname) room.master = *player;
    plan(room);
    Notice notice;
    notice.info = describe(room);
    room.tell(sockets_, notice);
  }

  int takeStake(const std::string& nickname, int rank) {
    require(!find(nickname), Error::InParty);
    games_.forgetEnding(nickname);
    game_.database.protect(banished_);
    banished_.erase(nickname);
    return accounts_.takeStake(nickname, rank);
  }

  // Pays a player who leaves: the stars so far if a game is running, otherwise the stake.
  int payLeaver(Room* room, const std::string& nickname) {
    return hasPlayed(room, nickname) ? games_.payLeaver(*room, nickname) : accounts_.returnStake(nickname);
  }

  static bool hasPlayed(const Room* room, const std::string& nickname) {
    return room && room->game && !room->game->find(nickname)->isMissing;
  }

  PartyRoom describe(const Room& room) const {
    PartyRoom::value_type info;
    info.rank = room.rank;
    info.secret = room.secret;
    info.master = room.master;
    for (const std::string& nickname : room.members) {
      const Account* const player = game_.findPlayer(nickname);
      if (!player) continue;
      info.nickname.push_back(nickname);
      info.clanname.push_back(game_.clans->nameOf(nickname));
      info.line_up.push_back(player->l_conquest);
      info.line_up_skin.push_back(player->skins(lineup::CONQUEST));
      info.contribute.push_back(room.game ? room.game->find(nickname)->stars : 0);
      info.ready.push_back(room.ready.contains(nickname));
      info.connect.push_back(!room.away.contains(nickname));
    }
    return info;
  }

  const SocketServer& sockets_;
  GameServer& game_;
  std::list<Room> rooms_;
  std::set<std::string> searching_;
  std::set<std::string> banished_;  // players who were banished from their last room
  mutable Dice dice_;
  ConquestAccounts accounts_{game_, dice_};
  ConquestGames games_{sockets_, game_, dice_, accounts_};
};

}  // namespace

void registerConquestHandlers(SocketServer& sockets, GameServer& game) {
  using std::bind_front;
  const auto lobby = std::make_shared<Lobby>(sockets, game);
  sockets.onEntry<ConquestLogin>(channel, bind_front(&Lobby::logIn, lobby));
  sockets.on<ConquestCreate>(channel, bind_front(&Lobby::create, lobby));
  sockets.on<ConquestJoin>(channel, bind_front(&Lobby::search, lobby));
  sockets.on<ConquestInvite>(channel, bind_front(&Lobby::invite, lobby));
  sockets.on<ConquestInviteJoin>(channel, bind_front(&Lobby::followInvitation, lobby));
  sockets.on<ConquestReady>(channel, bind_front(&Lobby::setReady, lobby));
  sockets.on<ConquestSecret>(channel, bind_front(&Lobby::setSecret, lobby));
  sockets.on<ConquestMandate>(channel, bind_front(&Lobby::mandate, lobby));
  sockets.on<ConquestMacroChat>(channel, bind_front(&Lobby::sayPhrase, lobby));
  sockets.on<ConquestBattle>(channel, bind_front(&Lobby::beginBattle, lobby));
  sockets.on<ConquestDamage>(channel, bind_front(&Lobby::setDamage, lobby));
  sockets.on<ConquestBattleEnd>(channel, bind_front(&Lobby::endBattle, lobby));
  sockets.on<ConquestSignal>(channel, bind_front(&Lobby::signal, lobby));
  sockets.on<ConquestActionPoint>(channel, bind_front(&Lobby::buyPoints, lobby));
  sockets.on<ConquestExile>(channel, bind_front(&Lobby::exile, lobby));
  sockets.on<ConquestExit>(channel, bind_front(&Lobby::exit, lobby));
  sockets.hasConquestRoom = bind_front(&Lobby::hasRoom, lobby);
  sockets.clocks.push_back([lobby] { lobby->advanceTime(); });
  sockets.onExit(channel, bind_front(&Lobby::disconnect, lobby));
  game.beforeErasing.push_back(bind_front(&Lobby::forget, lobby));
}
