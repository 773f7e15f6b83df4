// The rooms in which parties gather for the conquest. So that a single player has company, a rival of the house comes
// into an open room where somebody has waited alone for a while, follows every invitation, gets ready a little later,
// and answers phrases. The price of entering is a stake, which the room gives back until its game begins. No client
// tells of that beginning: the room knows it by their own rule.
#include "net/requests/conquest_messages.h"
#include "rules/conquest.h"
#include "server/community/clans.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"

using namespace Net::WebSocket;
using namespace std::chrono_literals;
using engine::Date;
using Peer = SocketServer::Peer;
using Said = SocketServer::Said;

namespace {

constexpr auto channel = SocketServer::Channel::Conquest;
constexpr int searchTime = 2;         // seconds: who finds no room asks once more, and then gets a new one
constexpr auto loneliness = 10s;      // until a rival comes
constexpr auto rivalsDressing = 15s;  // until one is ready
constexpr auto countdown = std::chrono::seconds(conquest::countdownFrom + 1);
constexpr int fellowshipOfAGame = 20;  // at grade E, and as much again for each above

struct Room {
  int rank = 0;
  bool secret = false;
  std::string master = {};
  std::vector<std::string> members = {};
  std::set<std::string> ready = {}, invited = {}, banished = {};
  std::optional<Date> companionComes = {}, gameBegins = {}, answerDue = {};
  std::map<std::string, Date> rivalsGetReady = {};
  bool isPlaying = false;

  bool has(const std::string& nickname) const { return holds(members, nickname); }
  bool isFull() const { return members.size() >= conquest::mostMembers; }
  bool isAllReady() const {
    const auto isReady = [this](const std::string& one) { return one == master || ready.contains(one); };
    return members.size() > 1 && std::ranges::all_of(members, isReady);
  }

  // After every change. What is under way keeps its time.
  void plan() {
    const auto keep = [](std::optional<Date>& due, bool isWanted, engine::TimeSpan delay) {
      due = isWanted ? std::optional(due.value_or(Date::utcNow() + delay)) : std::nullopt;
    };
    keep(companionComes, !isPlaying && !secret && members.size() == 1, loneliness);
    keep(gameBegins, !isPlaying && isAllReady(), countdown);
  }
};

bool isDue(const std::optional<Date>& time) { return time && *time <= Date::utcNow(); }

// No client tells how a game ends, so it counts as won.
void countGame(RecordInfo& record, int rank) {
  ++record.TotalConquest;
  ++record.TotalConquestWin;
  record.FellowshipConquestCompetitionExp += fellowshipOfAGame * (rank + 1);
  if (rank >= record.TotalConquestRank && conquest::isGrade(record.TotalConquestRank + 1)) ++record.TotalConquestRank;
}

class Lobby {
 public:
  Lobby(const SocketServer& sockets, GameServer& game) : sockets_(sockets), game_(game) {}

  void passTime() {
    for (Room& room : rooms_) {
      if (isDue(room.companionComes)) sendCompanion(room);
      for (const auto& [rival, time] : std::map(room.rivalsGetReady))
        if (isDue(time)) getReady(room, rival, true);
      if (isDue(room.answerDue)) answer(room);
      if (isDue(room.gameBegins)) beginGame(room);
    }
  }

  // Finding a room.

  // A connection that died unnoticed may still hold a place.
  void logIn(const Peer& peer, const Said&) {
    disconnect(peer.nickname);
    ConquestLogin welcome;
    welcome.r_gold = returnStake(peer.nickname);
    welcome.standing = standingOf(peer.nickname);
    peer.send(welcome);
  }

  void create(const Peer& peer, const Said& said) { open<ConquestCreate>(peer, said.rank, said.secret); }

  void search(const Peer& peer, const Said& said) {
    const auto room = std::ranges::find_if(rooms_, [&](const Room& one) {
      return one.rank == said.rank && !one.secret && !one.isFull() && !one.isPlaying &&
             !one.banished.contains(peer.nickname);
    });
    const bool hasWaited = searching_.erase(peer.nickname) > 0;
    if (room != rooms_.end()) return enter<ConquestJoin>(peer, *room);
    if (hasWaited) return open<ConquestJoin>(peer, said.rank, false);
    searching_.insert(peer.nickname);
    ConquestJoin notYet;
    notYet.average_time = searchTime;
    peer.send(notYet);
  }

  // It reaches a player through the world chat, which is always open.
  void invite(const Peer& peer, const Said& said) {
    Room& room = roomOf(peer.nickname);
    requireRoom(room);
    require(!room.has(said.nickname) && !find(said.nickname), Error::InParty);
    if (isRival(said.nickname)) return addRival(room, said.nickname);
    require(game_.sessionOf(said.nickname), Error::UnknownPlayer);
    room.invited.insert(said.nickname);
    ConquestInvite invitation;
    invitation.rank = room.rank;
    invitation.sender = peer.nickname;
    invitation.receiver = said.nickname;
    sockets_.tell(SocketServer::Channel::World, only(said.nickname), invitation);
    peer.send(invitation);
  }

  void followInvitation(const Peer& peer, const Said& said) {
    Room& room = roomOf(said.nickname);
    require(room.invited.contains(peer.nickname), Error::NoParty);
    requireRoom(room);
    enter<ConquestInviteJoin>(peer, room);
    room.invited.erase(peer.nickname);
  }

  // In the room.

  void setReady(const Peer& peer, const Said& said) { getReady(roomOf(peer.nickname), peer.nickname, said.ready); }

  void setSecret(const Peer& peer, const Said& said) {
    Room& room = ledBy(peer);
    ConquestSecret change;
    change.secret = room.secret = said.secret;
    room.plan();
    tell(room, change);
  }

  void mandate(const Peer& peer, const Said& said) {
    Room& room = ledBy(peer);
    require(room.has(said.nickname), Error::UnknownPlayer);
    ConquestMandate change;
    change.nickname = room.master = said.nickname;
    room.plan();
    tell(room, change);
  }

  void sayPhrase(const Peer& peer, const Said& said) {
    Room& room = roomOf(peer.nickname);
    if (!room.answerDue) room.answerDue = Date::utcNow() + SocketServer::thinkingTime;
    passPhrase(room, peer.nickname, said.msg);
  }

  // Leaving it.

  void exile(const Peer& peer, const Said& said) {
    Room& room = ledBy(peer);
    require(room.has(said.nickname) && said.nickname != peer.nickname, Error::UnknownPlayer);
    ConquestExile verdict;
    verdict.exile = true;
    room.banished.insert(said.nickname);
    verdict.r_gold = returnStake(said.nickname);
    release<ConquestExile>(room, said.nickname);
    verdict.standing = standingOf(said.nickname);
    sockets_.tell(channel, only(said.nickname), verdict);
  }

  // Whoever lost the connection during a game has no room left.
  void exit(const Peer& peer, const Said&) {
    ConquestExit farewell;
    farewell.r_gold = returnStake(peer.nickname);
    if (Room* const room = find(peer.nickname)) release<ConquestExit>(*room, peer.nickname);
    farewell.standing = standingOf(peer.nickname);
    peer.send(farewell);
  }

  // The next login returns the stake, when the player can hear of it.
  void disconnect(const std::string& nickname) {
    passTime();
    searching_.erase(nickname);
    if (Room* const room = find(nickname)) release<ConquestExit>(*room, nickname);
  }

 private:
  static SocketServer::Audience only(const std::string& one) {
    return [one](const std::string& nickname) { return nickname == one; };
  }
  static void requireRoom(const Room& room) {
    require(!room.isPlaying, Error::PartyPlaying);
    require(!room.isFull(), Error::PartyFull);
  }
  bool isRival(const std::string& nickname) const {
    return game_.findPlayer(nickname) && !game_.accounts.find(nickname);
  }

  // A rival may be in many rooms, and has none of its own.
  Room* find(const std::string& nickname) {
    const auto room = std::ranges::find_if(rooms_, [&](const Room& one) { return one.has(nickname); });
    return room == rooms_.end() || isRival(nickname) ? nullptr : &*room;
  }
  Room& roomOf(const std::string& nickname) {
    require(find(nickname), Error::NoParty);
    return *find(nickname);
  }
  Room& ledBy(const Peer& peer) {
    require(roomOf(peer.nickname).master == peer.nickname, Error::NotMaster);
    return roomOf(peer.nickname);
  }

  template <class Answer>
  void open(const Peer& peer, int rank, bool secret) {
    require(conquest::isGrade(rank), Error::BadRequest);
    Answer answer;
    answer.c_gold = takeStake(peer.nickname, rank);
    Room& room = rooms_.emplace_back(Room{rank, secret, peer.nickname, {peer.nickname}});
    room.plan();
    answer.info = describe(room);
    peer.send(answer);
  }

  template <class Answer>
  void enter(const Peer& peer, Room& room) {
    Answer answer;
    answer.c_gold = takeStake(peer.nickname, room.rank);
    room.members.push_back(peer.nickname);
    room.plan();
    answer.info = describe(room);
    peer.send(answer);
    tellArrival(room, peer.nickname);
  }

  // The first who is fit for the grade and hasn't been sent away. When there is none, nobody comes any more.
  void sendCompanion(Room& room) const {
    const int limit = conquest::levelByGrade.at(std::size_t(room.rank));
    const auto isFit = [limit](const HeroInfo& hero) { return hero.r >= limit && hero.t >= limit; };
    const auto companion = std::ranges::find_if(game_.rivals, [&](const Account& rival) {
      return !room.banished.contains(rival.nickname) && std::ranges::all_of(rival.hero_info, isFit);
    });
    if (companion != game_.rivals.end()) addRival(room, companion->nickname);
  }

  void addRival(Room& room, const std::string& nickname) const {
    room.members.push_back(nickname);
    room.rivalsGetReady[nickname] = Date::utcNow() + rivalsDressing;
    room.plan();
    tellArrival(room, nickname);
  }

  void tellArrival(const Room& room, const std::string& newcomer) const {
    ConquestJoin arrival;
    arrival.info = describe(room);
    sockets_.tell(
        channel, [&](const std::string& one) { return one != newcomer && room.has(one); }, arrival);
  }

  void getReady(Room& room, const std::string& nickname, bool isReady) const {
    if (isReady)
      room.ready.insert(nickname);
    else
      room.ready.erase(nickname);
    room.rivalsGetReady.erase(nickname);
    room.plan();
    ConquestReady change;
    change.nickname = nickname;
    change.ready = isReady;
    tell(room, change);
  }

  void passPhrase(const Room& room, const std::string& nickname, const std::string& id) const {
    ConquestMacroChat phrase;
    phrase.nickname = nickname;
    phrase.msg = id;
    tell(room, phrase);
  }

  void answer(Room& room) {
    room.answerDue.reset();
    const auto rival = std::ranges::find_if(room.members, [this](const std::string& one) { return isRival(one); });
    if (rival == room.members.end()) return;
    passPhrase(room, *rival, std::to_string(dice_.between(1, SocketServer::publicPhrases)));
  }

  void beginGame(Room& room) {
    room.isPlaying = true;
    room.plan();
    for (const std::string& nickname : room.members) {
      if (!game_.accounts.find(nickname)) continue;
      Account account = *game_.accounts.find(nickname);
      account.conquestStake = 0;
      countGame(account.record_info, room.rank);
      game_.accounts.save(nickname, account);
    }
  }

  std::optional<ConquestStanding> standingOf(const std::string& nickname) const {
    if (!game_.accounts.find(nickname)) return std::nullopt;
    const RecordInfo& record = game_.accounts.find(nickname)->record_info;
    return ConquestStanding{record.TotalConquest, record.TotalConquestWin, record.TotalConquestRank,
                            record.FellowshipConquestCompetitionExp};
  }

  // Tells those who stay; the room ends with its last player.
  template <class Notice>
  void release(Room& room, const std::string& nickname) {
    std::erase(room.members, nickname);
    room.ready.erase(nickname);
    room.rivalsGetReady.erase(nickname);
    const auto player = std::ranges::find_if(room.members, [this](const std::string& one) { return !isRival(one); });
    if (player == room.members.end()) {
      rooms_.remove_if([&](const Room& one) { return &one == &room; });
      return;
    }
    if (room.master == nickname) room.master = *player;
    room.plan();
    Notice notice;
    notice.info = describe(room);
    tell(room, notice);
  }

  int takeStake(const std::string& nickname, int rank) {
    require(!find(nickname), Error::InParty);
    require(game_.accounts.find(nickname), Error::NoSession);
    Account account = *game_.accounts.find(nickname);
    const bool hasPass = engine::Date::utcNow() <= account.superPassEnd;
    const int price = hasPass ? 0 : conquest::priceByGrade.at(std::size_t(rank));
    account.pay(Goods().AddGold(price));
    account.conquestStake += price;
    game_.accounts.save(nickname, account);
    return price;
  }

  int returnStake(const std::string& nickname) {
    if (!game_.accounts.find(nickname)) return 0;
    Account account = *game_.accounts.find(nickname);
    const int stake = std::exchange(account.conquestStake, 0);
    account.gain(Goods().AddGold(stake), game_.tables);
    game_.accounts.save(nickname, account);
    return stake;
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
      info.contribute.push_back(0);
      info.ready.push_back(room.ready.contains(nickname));
      info.connect.push_back(true);
    }
    return info;
  }

  template <class Message>
  void tell(const Room& room, const Message& message) const {
    sockets_.tell(
        channel, [&](const std::string& nickname) { return room.has(nickname); }, message);
  }

  const SocketServer& sockets_;
  GameServer& game_;
  std::list<Room> rooms_;
  std::set<std::string> searching_;
  Dice dice_{0};
};

}  // namespace

void hearConquest(SocketServer& sockets, GameServer& game) {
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
  sockets.on<ConquestExile>(channel, bind_front(&Lobby::exile, lobby));
  sockets.on<ConquestExit>(channel, bind_front(&Lobby::exit, lobby));
  sockets.clocks.push_back(bind_front(&Lobby::passTime, lobby));
  sockets.onExit(channel, bind_front(&Lobby::disconnect, lobby));
}
