// The world chat and the clan chats. A message goes to all who may read it, its writer included. The last messages are
// kept for players who come later.
#include <deque>

#include "battle/commands/battle_log_message.h"
#include "community/chat/chat_messages.h"
#include "community/chat/loot_words.h"
#include "data/tables/mod_script.h"
#include "engine/base/text.h"
#include "engine/base/utf16.h"
#include "rules/chat.h"
#include "rules/errors.h"
#include "rules/text_lengths.h"
#include "server/account.h"
#include "server/community/clans.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"
#include "server/keep.h"
#include "server/store.h"
#include "server/throttle.h"

using namespace Net::WebSocket;
using Channel = SocketServer::Channel;
using Peer = SocketServer::Peer;
using Said = SocketServer::Said;

namespace {

constexpr int mostLines = 20;  // messages of one player within timeOfLines
constexpr auto timeOfLines = std::chrono::seconds(10);
constexpr auto timeBetweenFinds = std::chrono::minutes(5);
constexpr std::size_t longestData = 500;                  // bytes of an announcement's data, which names a few ids
constexpr std::array cheers{"\\o/", ":D", "^_^", "!!!"};  // understood in any language

std::int64_t now() { return std::int64_t(engine::Date::utcNow().toUnix()); }
bool everybody(const std::string&) { return true; }

const std::string& lineIn(const Said& said) {
  require(!said.msg.empty() && engine::utf16Length(said.msg) <= text_length::longestChatLine, Error::LineRefused);
  return said.msg;
}

// Returns a rival's answer to a greeting; empty for any other message, as rivals can't answer it.
std::string answerTo(const std::string& line, const GameTables& tables) {
  constexpr auto isLetter = [](char c) { return c >= 'a' && c <= 'z'; };
  const std::string said = ' ' + engine::lowerCase(line) + ' ';
  for (const auto& ofLanguage : tables.words.answersToGreetings)
    for (const auto& [greeting, answer] : ofLanguage) {
      const std::size_t at = said.find(greeting);
      if (at != said.npos && !isLetter(said[at - 1]) && !isLetter(said[at + greeting.size()])) return answer;
    }
  return {};
}

std::vector<int> rareMods(const GameTables& tables) {
  std::vector<int> rare;
  for (const ModScript& mod : tables.mods)
    if (mod.Rank == thing::SUPER) rare.push_back(mod.ID);
  return rare;
}

template <class Line>
bool isTooLong(const Line& line) {
  return line.data.size() > longestData;
}

// Refuses long data, because a client that enters gets all kept lines at once and is disconnected if it is sent more
// than its socket's limit.
template <class Lines>
void keep(Lines& history, const typename Lines::value_type& line) {
  require(!isTooLong(line), Error::LineRefused);
  keepLast(history, line, chat::linesKept);
}

class WorldChat {
 public:
  WorldChat(SocketServer& sockets, const GameServer& game)
      : sockets_(sockets), game_(game), finds_(rareMods(game.tables)) {}

  void enter(const Peer& peer, const Said&) {
    NormalConnect recent;
    recent.t_h.assign(all_.begin(), all_.end());
    recent.n_h.assign(ofPlayers_.begin(), ofPlayers_.end());
    recent.s_h.assign(ofTheGame_.begin(), ofTheGame_.end());
    peer.send(recent);
  }

  // Sends a player's message to all, and schedules a rival's answer to a greeting. Greetings that arrive before that
  // answer get no other one.
  void say(const Peer& peer, const Said& said) {
    const std::string& line = lineIn(said);  // checked first, as a refused message gets no answer
    require(lines_.allows(peer.nickname), Error::LineRefused);
    if (const std::string answer = answerTo(line, game_.tables); !answer.empty() && !answerDue_) {
      answer_ = answer;
      answerDue_ = engine::Date::utcNow() + SocketServer::thinkingTime;
    }
    tellAll(peer.nickname, line);
  }

  // Sends the rival's answer that is due. From time to time a rival also announces a super mod, so that a single player
  // sees some activity.
  void advanceTime() {
    if (answerDue_ && *answerDue_ <= engine::Date::utcNow()) {
      answerDue_.reset();
      tellAll(anyRival(), answer_);
    }
    if (!sockets_.isFindDue.exchange(false) && Clock::now() < nextFind_) return;
    nextFind_ = Clock::now() + timeBetweenFinds;
    const std::string& rival = anyRival();
    const LootingData find{.place = RecordTypes::Place::Combination, .mod_id = dice_.oneOf(finds_)};
    tellAll(chat::Looting, rival, engine::toBase64(engine::toJson(find, {.names = true})));
    cheer(rival);
  }

  void announce(const Peer& peer, const Said& said) {
    using enum chat::Kind;
    const auto kind = chat::Kind(said.kind);
    require(kind == Review || kind == RankUp || kind == TechUp || kind == Looting, Error::BadRequest);
    require(engine::fromBase64(said.data).has_value(), Error::BadRequest);
    tellAll(kind, peer.nickname, said.data);
  }

  void announceWeekReward(const std::string& nickname, int reward) {
    tellAll(chat::WeekReward, nickname, engine::toBase64(std::to_string(reward)));
  }

  // Logs a reported message, for the operator of the server.
  void report(const Peer& peer, const Said& said) {
    const auto line = std::ranges::find_if(ofPlayers_, [&](const NormalConnect::RecentData& kept) {
      return kept.nickname == said.nickname && kept.time == said.time;
    });
    require(line != ofPlayers_.end(), Error::NotFound);
    require(lines_.allows(peer.nickname), Error::LineRefused);
    engine::logInfo(peer.nickname + " reports a line of " + line->nickname + ": " + engine::toJson(line->msg));
    NormalChatReport receipt;
    receipt.nickname = line->nickname;
    receipt.msg = line->msg;
    receipt.time = line->time;
    peer.send(receipt);
  }

  // Sends a battle command to all but its sender, who has already executed it.
  void relay(const Peer& peer, const Said& said) {
    BattleLog command;
    command.battle_log = said.battle_log;
    sockets_.tell(Channel::World, [&](const std::string& nickname) { return nickname != peer.nickname; }, command);
  }

 private:
  const std::string& anyRival() {
    return game_.rivals.at(std::size_t(dice_.between(0, int(game_.rivals.size()) - 1))).nickname;
  }
  void cheer(const std::string& rival) {
    tellAll(rival, cheers.at(std::size_t(dice_.between(0, int(cheers.size()) - 1))));
  }

  void tellAll(const std::string& nickname, const std::string& msg) {
    NormalChat line;
    line.nickname = nickname;
    line.msg = msg;
    line.time = now();
    for (auto* const lines : {&all_, &ofPlayers_}) keep(*lines, {nickname, chat::Normal, msg, "", line.time});
    sockets_.tell(Channel::World, everybody, line);
  }

  void tellAll(chat::Kind kind, const std::string& nickname, const std::string& data) {
    SystemChat line;
    line.kind = kind;
    line.nickname = nickname;
    line.data = data;
    line.time = now();
    for (auto* const lines : {&all_, &ofTheGame_}) keep(*lines, {nickname, kind, "", data, line.time});
    sockets_.tell(Channel::World, everybody, line);
  }

  using Clock = std::chrono::steady_clock;

  SocketServer& sockets_;
  const GameServer& game_;
  const std::vector<int> finds_;  // mods
  // The last messages: all, those of players, and announcements.
  std::deque<NormalConnect::RecentData> all_, ofPlayers_, ofTheGame_;
  Clock::time_point nextFind_ = Clock::now() + timeBetweenFinds;
  std::optional<engine::Date> answerDue_;
  std::string answer_;
  Throttle lines_{mostLines, timeOfLines};
  // A generator of its own, so that the chat, which depends on the time, doesn't change what is drawn elsewhere. Its
  // seed brings other announcements after each start.
  Dice dice_{std::uint64_t(engine::Date::utcNow().toUnix())};
};

class ClanChats {
 public:
  static constexpr std::size_t mostPresentRivals = 4;  // rivals of a clan who are in its chat: enough to fill a party
  static constexpr int percentOfAnswersWithFind = 15;  // percent of a rival's answers after which it announces a find

  ClanChats(const SocketServer& sockets, GameServer& game)
      : sockets_(sockets), game_(game), finds_(rareMods(game.tables)), history_(game.database, "clan_chats") {}

  void enter(const Peer& peer, const Said&) {
    const Clan clan = clanOf(peer);
    Connect welcome = peopleOf(clan, peer.nickname);
    welcome.c_h = linesOf(clan).lines;
    peer.send(welcome);

    Connect arrival;
    arrival.nickname = peer.nickname;
    tell(clan, arrival);
  }

  void leave(const std::string& nickname) {
    if (const std::optional<Clan> clan = game_.clans->of(nickname)) tellExit(*clan, nickname);
  }

  void tellExit(const Clan& clan, const std::string& nickname) const {
    ExitMember farewell;
    farewell.nickname = nickname;
    tell(clan, farewell);
  }

  // Rivals are in the chat as soon as they join. Players enter it themselves.
  void tellEntry(const Clan& clan, const std::string& nickname) const {
    if (std::ranges::count(presentRivals(clan), nickname) == 0) return;
    Connect arrival;
    arrival.nickname = nickname;
    tell(clan, arrival);
  }

  void say(const Peer& peer, const Said& said) { hear<ClanChat>(peer, said, Old::text); }
  void sayPhrase(const Peer& peer, const Said& said) { hear<ClanMacroChat>(peer, said, Old::phrase); }

  void announce(const Peer& peer, const Said& said) { passFind(clanOf(peer), peer.nickname, said); }

  // Sends the rivals' answers that are due, and sometimes a rival's find, so that a single player isn't alone in a
  // clan.
  void advanceTime() {
    for (const auto& [speaker, time] : std::map(answersDue_)) {
      if (time > engine::Date::utcNow()) continue;
      answersDue_.erase(speaker);
      const std::optional<Clan> clan = game_.clans->of(speaker);
      if (clan && clan->hasMember(speaker)) answer(*clan);
    }
  }

  void forget(const Clan& clan) { history_.erase(clan.name); }

 private:
  using Old = Connect::OldChatData;
  struct History {
    std::vector<Old> lines;
    FIELDS(lines)
  };

  // Leaves out lines that are too long, which earlier versions kept.
  History linesOf(const Clan& clan) const {
    const History* const stored = history_.find(clan.name);
    History history = stored ? *stored : History();
    std::erase_if(history.lines, isTooLong<Old>);
    return history;
  }

  void remember(const Clan& clan, const Old& line) {
    if (history_.unreadable().contains(clan.name)) return;
    History history = linesOf(clan);
    keep(history.lines, line);
    history_.save(clan.name, history);
  }

  // Returns the player's clan. This is checked for each message, as the player can have been removed meanwhile.
  Clan clanOf(const Peer& peer) const {
    const std::optional<Clan> clan = game_.clans->of(peer.nickname);
    require(clan && clan->hasMember(peer.nickname), Error::NotInClan);
    return *clan;
  }

  std::vector<std::string> presentRivals(const Clan& clan) const {
    std::vector<std::string> rivals;
    for (const Clan::Member& member : clan.members)
      if (rivals.size() < mostPresentRivals && !game_.hasAccount(member.nickname)) rivals.push_back(member.nickname);
    return rivals;
  }

  // Returns who is in the chat, and only for the master the number of applicants.
  Connect peopleOf(const Clan& clan, const std::string& nickname) const {
    Connect people;
    people.c_w = clan.master == nickname ? int(clan.waiting.size()) : 0;
    people.c_m_l = presentRivals(clan);
    for (const Clan::Member& member : clan.members)
      if (sockets_.isOn(Channel::Clan, member.nickname)) people.c_m_l.push_back(member.nickname);
    return people;
  }

  // Sends a member's message to the clan, and schedules a rival's answer to a greeting. The member's greetings that
  // arrive before that answer get no other one.
  template <class Message>
  void hear(const Peer& peer, const Said& said, int kind) {
    const Clan clan = clanOf(peer);
    const std::string& line = lineIn(said);  // checked first, as a refused message gets no answer
    require(lines_.allows(peer.nickname), Error::LineRefused);
    if (kind == Old::phrase ? line == SocketServer::greetingPhrase : !answerTo(line, game_.tables).empty())
      answersDue_.try_emplace(peer.nickname, engine::Date::utcNow() + SocketServer::thinkingTime);
    pass<Message>(clan, peer.nickname, line, kind);
  }

  void answer(const Clan& clan) {
    const std::vector<std::string> rivals = presentRivals(clan);
    if (rivals.empty()) return;
    const std::string& rival = rivals.at(std::size_t(dice_.between(0, int(rivals.size()) - 1)));
    pass<ClanMacroChat>(clan, rival, SocketServer::greetingPhrase, Old::phrase);
    if (dice_.chance(percentOfAnswersWithFind))
      passFind(clan, rival, {.place = int(RecordTypes::Place::Combination), .mod_id = dice_.oneOf(finds_)});
  }

  template <class Message>
  void pass(const Clan& clan, const std::string& nickname, const std::string& msg, int kind) {
    Message line;
    line.nickname = nickname;
    line.msg = msg;
    remember(clan, {kind, nickname, msg, 0, 0, 0, ""});
    tell(clan, line);
  }

  void passFind(const Clan& clan, const std::string& nickname, const Said& said) {
    ClanEventChat find;
    find.nickname = nickname;
    find.place = said.place;
    find.mod_id = said.mod_id;
    find.item_id = said.item_id;
    find.data = said.data;
    remember(clan, {Old::looting, nickname, "", said.place, said.mod_id, said.item_id, said.data});
    tell(clan, find);
  }

  template <class Message>
  void tell(const Clan& clan, const Message& message) const {
    sockets_.tell(Channel::Clan, [&](const std::string& nickname) { return clan.hasMember(nickname); }, message);
  }

  const SocketServer& sockets_;
  GameServer& game_;
  const std::vector<int> finds_;                    // mods
  Store<History> history_;                          // by the clan's name
  std::map<std::string, engine::Date> answersDue_;  // by the player who has greeted
  Throttle lines_{mostLines, timeOfLines};
  Dice dice_{0};
};

}  // namespace

void registerChatHandlers(SocketServer& sockets, GameServer& game) {
  using std::bind_front;

  const auto world = std::make_shared<WorldChat>(sockets, game);
  sockets.onEntry<NormalConnect>(Channel::World, bind_front(&WorldChat::enter, world));
  sockets.on<NormalChat>(Channel::World, bind_front(&WorldChat::say, world));
  sockets.on<SystemChat>(Channel::World, bind_front(&WorldChat::announce, world));
  sockets.on<NormalChatReport>(Channel::World, bind_front(&WorldChat::report, world));
  sockets.on<BattleLog>(Channel::World, bind_front(&WorldChat::relay, world));
  sockets.announceWeekReward = bind_front(&WorldChat::announceWeekReward, world);
  sockets.clocks.push_back([&game, world] { game.database.attempt(bind_front(&WorldChat::advanceTime, world)); });

  const auto clans = std::make_shared<ClanChats>(sockets, game);
  sockets.onEntry<Connect>(Channel::Clan, bind_front(&ClanChats::enter, clans));
  sockets.on<ClanChat>(Channel::Clan, bind_front(&ClanChats::say, clans));
  sockets.on<ClanMacroChat>(Channel::Clan, bind_front(&ClanChats::sayPhrase, clans));
  sockets.on<ClanEventChat>(Channel::Clan, bind_front(&ClanChats::announce, clans));
  sockets.onExit(Channel::Clan, bind_front(&ClanChats::leave, clans));
  sockets.clocks.push_back([&game, clans] { game.database.attempt(bind_front(&ClanChats::advanceTime, clans)); });
  game.clans->whenJoined = bind_front(&ClanChats::tellEntry, clans);
  game.clans->whenLeft = bind_front(&ClanChats::tellExit, clans);
  game.clans->whenErased = bind_front(&ClanChats::forget, clans);
}
