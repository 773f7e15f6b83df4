#include "server/sign_in.h"

#include "engine/base/bytes.h"
#include "engine/base/utf16.h"
#include "engine/net/address.h"
#include "login/sign_in_requests.h"
#include "login/test_login.h"
#include "net/credentials.h"
#include "net/session_requests.h"
#include "rules/errors.h"
#include "rules/names.h"
#include "rules/text_lengths.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"
#include "server/league.h"
#include "server/letters.h"
#include "server/throttle.h"

using namespace engine;
using Call = GameServer::Call;
using Proofs = Account::Proofs;

namespace {

constexpr int mostNewcomersAnHour = 100;  // of a network, for whoever makes many accounts comes as many devices

// Blanks, controls and what else shows nothing: with them a name could pass for another. So it could with signs that
// join the letter before them, as each accented letter, kana and Korean syllable also exists as one character.
constexpr std::pair<char16_t, char16_t>
    unseenLetters[] = {{0, u' '},        {0x7F, 0xA0},     {0xAD, 0xAD},     {0x61C, 0x61C},   {0x17B4, 0x17B5},
                       {0x180B, 0x180F}, {0x2000, 0x200F}, {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800},
                       {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0},
                       {0xFFF0, 0xFFFB}, {0xDB40, 0xDB43}};  // first halves of the tags and variants
constexpr std::pair<char16_t, char16_t> joiningSigns[] = {
    {0x300, 0x36F},   {0x483, 0x489},   {0x1100, 0x11FF}, {0x1AB0, 0x1AFF}, {0x1DC0, 0x1DFF}, {0x20D0, 0x20FF},
    {0x302A, 0x302F}, {0x3099, 0x309A}, {0xA960, 0xA97F}, {0xD7B0, 0xD7FF}, {0xFE20, 0xFE2F}};
constexpr std::u16string_view marks = u"<>{},;\xFFFD";

bool isForbidden(char16_t letter) {
  const auto holdsIt = [letter](const auto& run) { return letter >= run.first && letter <= run.second; };
  return marks.find(letter) != marks.npos || std::ranges::any_of(unseenLetters, holdsIt) ||
         std::ranges::any_of(joiningSigns, holdsIt);
}

// An account has one password, for the device that asked last. The client uses it again after a soft restart; it ends
// with the server.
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

template <class Record>
Record binOf(const Call& call) {
  const std::optional<Record> record = call.bin<Record>();
  require(record.has_value(), Error::BadRequest);
  return *record;
}

// The account comes into being with the reply, together with its proofs.
Account& enrol(const Call& call, const std::string& nickname) {
  require(isName(nickname), Error::BadName);
  require(!call.game.findPlayer(nickname), Error::NameTaken);
  return call.draftOf(newAccount(nickname, call.game.tables));
}

Account& admit(const Call& call, Throttle& newcomers) {
  Account& account = enrol(call, call.text("nickname"));
  const std::string& network = call.session.network;
  if (!newcomers.allows(network))
    throw Refusal{Error::LoginFailed, std::to_string(1 + int(newcomers.waitOf(network).count() / 60))};  // minutes
  return account;
}

// A device has its own id, and others that are made from it for what tells this server from others: its key, and the
// port of a tunnel that leads here (credentials.h). It comes with any of them: older clients told every server their
// own, and knew no keys; and a server can change between a stranger's and the client's. Its guest is found by all. Only
// the account of whoever runs this server opens by nothing that another server could have heard.
//
// The client's word doesn't count as to which server this is: whoever has heard an id that was made for another could
// say that other's name.
const Account* findGuest(const Call& call) {
  const std::string &told = call.session.device, &former = call.session.formerDevice;
  constexpr Proof devices[] = {&Proofs::device, &Proofs::keyedDevice};
  for (const Proof proof : devices)
    if (const Account* const guest = findAccount(call.game, proof, told)) return guest;

  std::vector<std::string> names{
      http::Address::read("http://127.0.0.1:" + std::to_string(call.session.port))->server()};
  if (!call.game.ownKey.empty()) names.push_back(call.game.ownKey);
  // A keyed hash for each account takes long, and stays the same. Devices that are no longer anybody's go.
  std::unordered_map<std::string, std::string>& reckoned = call.game.toldDevices;
  if (reckoned.size() > 100 + 4 * call.game.accounts.all().size()) reckoned.clear();
  for (const auto& [nickname, account] : call.game.accounts.all()) {
    const std::string& known = account.proofs.device;
    if (known.empty()) continue;
    for (const std::string& here : names) {
      if (known == call.game.ownDevice && here != call.game.ownKey) continue;
      const auto [made, isNew] = reckoned.try_emplace(here + known);
      if (isNew) made->second = Credentials::madeFor(here, fromHex(known).value_or(""));
      if (made->second == told || made->second == former) return &account;
    }
  }
  for (const std::string& here : names)
    for (const Proof proof : devices)
      if (const Account* const guest = findAccount(call.game, proof, Credentials::madeFor(here, sha256(told))))
        return guest;
  return nullptr;
}

// Whoever has come both ways is known by both: he may come by a tunnel again, or to an older server.
void knowDevice(const Call& call, Proofs& proofs) {
  const bool knowsKey = !call.session.formerDevice.empty();
  (knowsKey ? proofs.keyedDevice : proofs.device) = digestOf(call.session.device);
}

void forgetDevice(Proofs& proofs) { proofs.device = proofs.keyedDevice = ""; }

// A device has one guest; an earlier one keeps its id.
std::string makeGuest(const Call& call, Account& account) {
  const Account* const earlier = findGuest(call);
  if (earlier && earlier->nickname != account.nickname) {
    Account displaced = *earlier;
    forgetDevice(displaced.proofs);
    call.game.accounts.save(displaced.nickname, displaced);
  }
  const std::string id = newSecret();
  account.proofs.guestId = digestOf(id);
  knowDevice(call, account.proofs);
  return id;
}

std::string socketAddress(const GameServer::Session& session, const char* path) {
  return session.host + path + '?' + SocketServer::ticketName + '=' + session.ticket;
}

// From here on the session is the player's.
TestLogin welcome(const Call& call, const std::string& nickname) {
  GameServer& game = call.game;
  game.logIn(call.session, nickname);
  Account& account = call.account();
  account.language = call.number("lang");
  account.lastLogin = Date::utcNow();
  forfeitLeagueBattle(account);
  RecordInfo& record = account.record_info;
  const bool hasFallen = record.SummonHP.starts_with('0');
  if (record.SummonRank == 0 || hasFallen) record.SummonID = bossOfTheDay(game.tables, record.SummonID);
  const bool playsConquest = game.sockets->playsConquest(nickname);
  if (!playsConquest)
    account.gain(Goods().AddGold(std::exchange(account.conquestStake, 0)), game.tables);  // its room is gone
  const int earned = std::exchange(account.conquestGold, 0), prize = std::exchange(account.conquestMod, 0);
  if (earned > 0 || prize > 0)  // while the client was closed, and the mail says what for
    sendGift(account, game.tables, RecordTypes::Place::Conquest, Goods().AddGold(earned).AddMod(prize));

  TestLogin reply = game.loginReply(account);
  if (const std::optional<Clan> clan = game.clans->of(nickname)) {
    reply.clan_name = clan->name;
    reply.clan_master_nickname = clan->master;
    reply.clan_wait = !clan->hasMember(nickname);
  }
  reply.chat_address = socketAddress(call.session, SocketServer::chatPath);
  reply.conquest_address = socketAddress(call.session, SocketServer::conquestPath);
  reply.plays_conquest = playsConquest;
  std::tie(reply.conquest_gold, reply.conquest_mod) = std::pair(earned, prize);
  return reply;
}

template <class T>
void answerProof(GameServer& game, const std::shared_ptr<Passwords>& passwords, Proof proof,
                 std::string T::BinParameters::* secret) {
  game.answer<T>([=](const Call& call, T& reply) {
    const Account* account = findAccount(call.game, proof, binOf<typename T::BinParameters>(call).*secret);
    // The guest's new id may have been lost on its way to the device, or the device keeps none for this server.
    if (!account && proof == &Proofs::guestId) account = findGuest(call);
    require(account, Error::NotFound);
    Proofs proofs = account->proofs;
    if (proof == &Proofs::guestId) {
      if (!call.session.formerDevice.empty()) knowDevice(call, proofs);  // it may have come by a tunnel so far
    } else {
      proofs.guestId.clear();
      forgetDevice(proofs);
    }
    if (proofs != account->proofs) call.draftOf(*account).proofs = proofs;
    typename T::BinResult result;
    result.map["otp"] = passwords->issue(account->nickname, call.session.device);
    reply.bin = Encrypt(result, call.session.key);
  });
}

template <class T>
void answerRegistration(GameServer& game, const std::shared_ptr<Passwords>& passwords,
                        const std::shared_ptr<Throttle>& newcomers, Proof proof, const char* field) {
  game.answer<T>([=](const Call& call, T& reply) {
    const std::string token = call.text(field);
    require(!token.empty(), Error::SignInFailed);
    require(!findAccount(call.game, proof, token), Error::AccountTaken);
    Account& account = admit(call, *newcomers);
    account.proofs.*proof = digestOf(token);
    reply.otp = passwords->issue(account.nickname, call.session.device);
  });
}

void answerGuests(GameServer& game, const std::shared_ptr<Passwords>& passwords,
                  const std::shared_ptr<Throttle>& newcomers) {
  game.answer<CheckAccount>([](const Call& call, CheckAccount& reply) {
    const Account* const guest = findGuest(call);
    require(guest, Error::NotFound);
    reply.platform = "guest";
    reply.id = makeGuest(call, call.draftOf(*guest));
  });
  game.answer<GuestRegister>([=](const Call& call, GuestRegister& reply) {
    Account& account = admit(call, *newcomers);
    reply.id = makeGuest(call, account);
    reply.otp = passwords->issue(account.nickname, call.session.device);
  });
}

void answerLogins(GameServer& game, const std::shared_ptr<Passwords>& passwords) {
  game.answerLogin("Login", [passwords](const Call& call) {
    const auto said = binOf<Login::BinParameters>(call);
    require(said.machine_id == call.session.device, Error::BadRequest);
    return welcome(call, passwords->holderOf(said.otp, said.machine_id));
  });
  game.answerLogin("TestLogin", [](const Call& call) {
    require(call.game.allowsDeveloperLogin, Error::SignInFailed);
    const std::string nickname = call.text("nickname");
    if (!call.game.hasAccount(nickname)) enrol(call, nickname);
    return welcome(call, nickname);
  });
}

}  // namespace

std::string digestOf(const std::string& secret) { return toHex(sha256(secret)); }

const Account* findAccount(const GameServer& game, Proof proof, const std::string& secret) {
  if (secret.empty()) return nullptr;
  const std::string digest = digestOf(secret);
  for (const auto& [nickname, account] : game.accounts.all())
    if (account.proofs.*proof == digest) return &account;
  return nullptr;
}

bool isName(const std::string& name) {
  const std::u16string letters = toUtf16(name);
  return names::isReadable(letters) && letters.size() <= text_length::longestName &&
         std::ranges::none_of(letters, isForbidden);
}

void answerSignIn(GameServer& game) {
  const auto passwords = std::make_shared<Passwords>();
  const auto newcomers = std::make_shared<Throttle>(mostNewcomersAnHour, std::chrono::hours(1));
  game.whenErased.push_back([passwords](const std::string& nickname) { passwords->forget(nickname); });

  game.answer<ServerList>([](const Call&, ServerList& reply) { reply.list = {{"ZQ1", "0"}}; });
  game.answer<SessionCheck>([](const Call&, SessionCheck& reply) { reply.connect = true; });
  answerGuests(game, passwords, newcomers);
  answerRegistration<GoogleRegister>(game, passwords, newcomers, &Proofs::games, "token");
  answerRegistration<FacebookRegister>(game, passwords, newcomers, &Proofs::social, "access_token");
  answerProof<GuestLogin>(game, passwords, &Proofs::guestId, &GuestLogin::BinParameters::id);
  answerProof<GoogleLogin>(game, passwords, &Proofs::games, &GoogleLogin::BinParameters::token);
  answerProof<FacebookLogin>(game, passwords, &Proofs::social, &FacebookLogin::BinParameters::access_token);
  answerLogins(game, passwords);
}
