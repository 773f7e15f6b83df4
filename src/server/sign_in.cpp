#include "server/sign_in.h"

#include <ranges>

#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/base/utf16.h"
#include "login/sign_in_requests.h"
#include "login/test_login.h"
#include "net/session_requests.h"
#include "rules/errors.h"
#include "rules/names.h"
#include "rules/text_lengths.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/community/conquest_accounts.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"
#include "server/league.h"
#include "server/letters.h"
#include "server/requests.h"

using namespace engine;
using Call = GameServer::Call;

namespace {

// Spaces, control characters and other characters that show nothing, as ranges of UTF-16 code units.
constexpr std::pair<char16_t, char16_t>
    unseenLetters[] = {{0, u' '},        {0x7F, 0xA0},     {0xAD, 0xAD},     {0x61C, 0x61C},   {0x17B4, 0x17B5},
                       {0x180B, 0x180F}, {0x2000, 0x200F}, {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800},
                       {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0},
                       {0xFFF0, 0xFFFB}, {0xDB40, 0xDB43}};  // high surrogates: tags, variation selectors
constexpr std::u16string_view marks = u"<>{},;\xFFFD";

bool isForbidden(char16_t letter) {
  const auto holdsIt = [letter](const auto& run) { return letter >= run.first && letter <= run.second; };
  return marks.find(letter) != marks.npos || std::ranges::any_of(unseenLetters, holdsIt);
}

// One-time passwords, which a sign-in returns for the login. An account has one, for the device that asked last. The
// client uses it again after a soft restart; when the server stops, all are forgotten.
class Passwords {
 public:
  std::string issue(const std::string& nickname, const std::string& device) {
    forget(nickname);
    const std::string otp = newSecret();
    holders_[otp] = {nickname, device};
    return otp;
  }
  void forget(const std::string& nickname) {
    std::erase_if(holders_, [&](const auto& entry) { return entry.second.nickname == nickname; });
  }
  std::string holderOf(const std::string& otp, const std::string& device) const {
    const auto holder = holders_.find(otp);
    require(holder != holders_.end() && holder->second.device == device, Error::NoSession);
    return holder->second.nickname;
  }

 private:
  struct Holder {
    std::string nickname, device;
  };
  std::unordered_map<std::string, Holder> holders_;
};

// Creates an account. It is saved together with its proofs, at the end of the request.
Account& enrol(const Call& call, const std::string& nickname) {
  require(isName(nickname), Error::BadName);
  const auto isSame = [name = lowerCase(nickname)](const std::string& other) { return lowerCase(other) == name; };
  require(std::ranges::none_of(call.game.players(), isSame, &Account::nickname), Error::NameTaken);
  require(std::ranges::none_of(std::views::keys(call.game.accounts.unreadable()), isSame), Error::NameTaken);
  return call.draftOf(newAccount(nickname, call.game.tables));
}

void forgetProofs(GameServer& game, const std::string& nickname, bool onlyGuests) {
  for (const auto& [digest, proof] : std::map(game.proofs.all()))
    if (proof.nickname == nickname && (proof.isGuests || !onlyGuests)) game.proofs.erase(digest);
}

// The proofs in accounts of earlier versions, which had no table for them.
struct OlderAccount {
  struct Proofs {
    std::string guestId, device, games, social;
    FIELDS(guestId, device, games, social)
  } proofs;
  FIELDS(proofs)
};

// An account that can't be read keeps its proofs until a later start can take them over.
void takeOverProofs(GameServer& game) {
  constexpr const char* done = "proofs";
  if (game.facts.find(done) || game.facts.unreadable().contains(done)) return;
  game.database.transact([&] {
    bool isComplete = true;
    game.database.read("accounts", [&](const Database::Row& row) {
      OlderAccount account;
      if (fromJson(row.record, account)) {
        isComplete = false;
        return;
      }
      const auto& [guestId, device, games, social] = account.proofs;
      for (const std::string& digest : {guestId, device, games, social})
        if (!digest.empty()) game.proofs.save(digest, {row.key, digest == guestId || digest == device});
    });
    if (isComplete) game.facts.save(done, "in a table of their own");
  });
}

std::string socketAddress(const GameServer::Session& session, const char* path) {
  return session.host + path + '?' + SocketServer::ticketName + '=' + session.ticket;
}

// Logs the player in with this session. Returns the login's reply.
TestLogin welcome(const Call& call, const std::string& nickname) {
  GameServer& game = call.game;
  game.logIn(call.session, nickname);
  Account& account = call.account();
  account.language = call.number("lang");
  account.lastLogin = Date::utcNow();
  forfeitLeagueBattle(account);
  resumeAtOpenChoice(account, game.tables);
  RecordInfo& record = account.record_info;
  const bool hasFallen = record.SummonHP.starts_with('0');
  if (record.SummonRank == 0 || hasFallen) record.SummonID = bossOfTheDay(game.tables, record.SummonID);
  const bool hasConquestRoom = game.sockets->hasConquestRoom(nickname);
  if (!hasConquestRoom) settleStoppedConquest(account, {game.tables, game.dice});
  const int earned = std::exchange(account.conquestGold, 0), prize = std::exchange(account.conquestMod, 0);
  if (earned > 0 || prize > 0)  // earned while the client was closed; the mail says what for
    sendGift(account, game.tables, RecordTypes::Place::Conquest, Goods().AddGold(earned).AddMod(prize));

  account.conquestBalance = 0;  // the reply contains the player's whole gold
  TestLogin reply = game.loginReply(account);
  if (const std::optional<Clan> clan = game.clans->of(nickname)) {
    reply.clan_name = clan->name;
    reply.clan_master_nickname = clan->master;
    reply.clan_wait = !clan->hasMember(nickname);
  }
  reply.chat_address = socketAddress(call.session, SocketServer::chatPath);
  reply.conquest_address = socketAddress(call.session, SocketServer::conquestPath);
  reply.plays_conquest = hasConquestRoom;
  return reply;
}

// Registers a request to sign in, whose reply has a one-time password for the login. After the first sign-in by a
// token, the guest's id is no longer valid. A guest whose client has lost that id is found by the device.
template <class T>
void registerSignInRequest(GameServer& game, const std::shared_ptr<Passwords>& passwords,
                           std::string T::BinParameters::* secret) {
  game.answer<T>([=](const Call& call, T& reply) {
    constexpr bool isGuest = std::is_same_v<T, GuestLogin>;
    const Account* account = findAccount(call.game, call.bin<typename T::BinParameters>().*secret);
    if (!account && isGuest) account = findAccount(call.game, call.session.device);
    require(account, Error::NotFound);
    if (!isGuest) forgetProofs(call.game, account->nickname, true);
    typename T::BinResult result;
    result.map["otp"] = passwords->issue(account->nickname, call.session.device);
    reply.bin = Encrypt(result, call.session.key);
  });
}

template <class T>
void registerRegistrationRequest(GameServer& game, const std::shared_ptr<Passwords>& passwords, const char* field) {
  game.answer<T>([=](const Call& call, T& reply) {
    const std::string token = call.text(field);
    require(!token.empty(), Error::SignInFailed);
    require(!findAccount(call.game, token), Error::AccountTaken);
    const Account& account = enrol(call, call.text("nickname"));
    call.game.proofs.save(digestOf(token), {account.nickname});
    reply.otp = passwords->issue(account.nickname, call.session.device);
  });
}

// Registers the requests of guests. A guest's id is that of the device.
void registerGuestRequests(GameServer& game, const std::shared_ptr<Passwords>& passwords) {
  game.answer<CheckAccount>([](const Call& call, CheckAccount& reply) {
    require(findAccount(call.game, call.session.device), Error::NotFound);
    reply.platform = "guest";
    reply.id = call.session.device;
  });
  game.answer<GuestRegister>([=](const Call& call, GuestRegister& reply) {
    require(!call.session.device.empty(), Error::BadRequest);
    require(!findAccount(call.game, call.session.device), Error::AccountTaken);
    const Account& account = enrol(call, call.text("nickname"));
    call.game.proofs.save(digestOf(call.session.device), {account.nickname, true});
    reply.id = call.session.device;
    reply.otp = passwords->issue(account.nickname, call.session.device);
  });
}

void registerLoginRequests(GameServer& game, const std::shared_ptr<Passwords>& passwords) {
  game.answerLogin("Login", [passwords](const Call& call) {
    const auto said = call.bin<Login::BinParameters>();
    require(said.machine_id == call.session.device, Error::BadRequest);
    return welcome(call, passwords->holderOf(said.otp, said.machine_id));
  });
  game.answerLogin("TestLogin", [](const Call& call) {
    require(call.game.allowsDeveloperLogin, Error::SignInFailed);
    const std::string nickname = call.text("nickname");
    require(!call.game.accounts.unreadable().contains(nickname), Error::AccountUnreadable);
    if (!call.game.hasAccount(nickname)) enrol(call, nickname);
    return welcome(call, nickname);
  });
}

}  // namespace

std::string digestOf(const std::string& secret) { return toHex(sha256(secret)); }

const Account* findAccount(const GameServer& game, const std::string& secret) {
  if (secret.empty()) return nullptr;
  const std::string digest = digestOf(secret);
  const Proof* const proof = game.proofs.find(digest);
  require(!game.proofs.unreadable().contains(digest), Error::AccountUnreadable);
  require(!proof || !game.accounts.unreadable().contains(proof->nickname), Error::AccountUnreadable);
  return proof ? game.accounts.find(proof->nickname) : nullptr;
}

bool isGuest(const GameServer& game, const std::string& nickname) {
  return std::ranges::any_of(
      game.proofs.all(), [&](const auto& entry) { return entry.second.isGuests && entry.second.nickname == nickname; });
}

bool isName(const std::string& name) {
  const std::u16string letters = toUtf16(name);
  return names::isReadable(letters) && letters.size() <= text_length::longestName &&
         std::ranges::none_of(letters, isForbidden);
}

void registerSignInRequests(GameServer& game) {
  const auto passwords = std::make_shared<Passwords>();
  game.beforeErasing.push_back([passwords, &game](const std::string& nickname) {
    passwords->forget(nickname);
    forgetProofs(game, nickname, false);
  });
  takeOverProofs(game);

  game.answer<ServerList>([](const Call&, ServerList& reply) { reply.list = {{"ZQ1", "0"}}; });
  game.answer<SessionCheck>([](const Call&, SessionCheck& reply) { reply.connect = true; });
  registerGuestRequests(game, passwords);
  registerRegistrationRequest<GoogleRegister>(game, passwords, "token");
  registerRegistrationRequest<FacebookRegister>(game, passwords, "access_token");
  registerSignInRequest<GuestLogin>(game, passwords, &GuestLogin::BinParameters::id);
  registerSignInRequest<GoogleLogin>(game, passwords, &GoogleLogin::BinParameters::token);
  registerSignInRequest<FacebookLogin>(game, passwords, &FacebookLogin::BinParameters::access_token);
  registerLoginRequests(game, passwords);
}
