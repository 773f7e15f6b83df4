#include "server/game_server.h"

#include "core/base/compress_util.h"
#include "engine/base/bytes.h"
#include "engine/base/number.h"
#include "engine/base/utf16.h"
#include "login/test_login.h"
#include "net/http_compression.h"
#include "net/req_key.h"
#include "net/server_clock.h"
#include "rules/errors.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/community/community_requests.h"
#include "server/community/socket_server.h"
#include "server/league.h"
#include "server/requests.h"
#include "server/rivals.h"
#include "server/seasons.h"
#include "server/sign_in.h"

using namespace engine;

namespace {

constexpr const char* cookieName = "session";

constexpr std::size_t mostReplies = 4;  // replies kept for each session

struct Refused : ServerRequest<Refused> {};

std::string valueOf(const http::Fields& fields, std::string_view name) {
  const std::string* const value = http::find(fields, name);
  return value ? *value : "";
}

// Whether all fields are valid UTF-8, because they can be stored or sent to other clients.
bool isText(const http::Fields& fields) {
  const auto isPlain = [](char c) { return (c & 0x80) == 0; };  // checked first, as it is quick for long battle logs
  return std::ranges::all_of(fields, [&](const auto& field) {
    return std::ranges::all_of(field.second, isPlain) || toUtf8(toUtf16(field.second)) == field.second;
  });
}

HttpServer::Response json(std::string body) {
  return {.body = std::move(body),
          .type = "application/json",
          .headers = {{server_clock::header, server_clock::reading()}}};
}

std::string refusalOf(const Refusal& refusal) {
  Refused reply;
  reply.E = codeOf(refusal.error);
  if (!refusal.details.empty()) reply.D = refusal.details;
  return toJson(reply);
}

}  // namespace

std::string GameServer::Call::text(std::string_view name) const { return valueOf(form, name); }

// Refuses a text that is no number, or too large for one. It must not count as 0, which in some requests gives up a
// boss or calls an explorer back.
int GameServer::Call::number(std::string_view name) const {
  const std::string written = text(name);
  const std::optional<int> value = written.empty() ? 0 : parseInt(written);
  require(value.has_value(), Error::BadRequest);
  return *value;
}

Account& GameServer::Call::account() const {
  if (draft) return *draft;
  const Account* const stored = game.accounts.find(session.nickname);
  require(stored, Error::NoSession);
  settleSeasons(game, draftOf(*stored));
  limitWaits(*draft);
  return *draft;
}

const std::string& GameServer::Call::nickname() const { return account().nickname; }

Account& GameServer::Call::draftOf(const Account& account) const {
  draft = std::make_shared<Account>(account);
  return *draft;
}

GameServer::GameServer(const FileSource& tableFiles, std::unique_ptr<const FileSource> files, const Path& dataFolder)
    : data(dataFolder),
      tables(tableFiles),
      battleFiles(std::move(files)),
      database(data / "accounts.sqlite"),
      facts(database, "server"),
      accounts(database, "accounts"),
      proofs(database, "proofs"),
      rivals(makeRivals(tables)),
      clans(std::make_unique<Clans>(*this)),
      sockets(std::make_unique<SocketServer>(*this)) {
  registerSignInRequests(*this);
  registerAccountRequests(*this);
  registerClanRequests(*this);
  registerReviewRequests(*this);
  registerSupportRequests(*this);
  registerRankingRewardRequests(*this);
  registerPlayRequests(*this);
  beforeErasing.push_back([this](const std::string&) { resultCache.forget(*this); });
  sockets->clocks.push_back([this] { database.attempt([this] { clans->advanceTime(); }); });
  sockets->clocks.push_back([this] {
    database.mergeSoon(stopwatch());
    database.copyRegularly(stopwatch());
  });
}

GameServer::~GameServer() = default;

HttpServer::Response GameServer::operator()(const HttpServer::Request& request) {
  const std::string name = request.path.substr(request.path.rfind('/') + 1);
  if (name == HttpAgent::NAME<ReqKey>()) return exchangeKey(request);
  const auto operation = operations_.find(name);
  if (operation == operations_.end()) return {.status = 404};
  const std::string reply = perform(operation->second, request);
  return json(logins_.contains(name) ? toJson(HttpCompression{CompressUtil::Compression(reply)}) : reply);
}

std::string GameServer::perform(const Operation& operation, const HttpServer::Request& request) {
  try {
    const auto session = sessions_.find(valueOf(request.cookies, cookieName));
    require(session != sessions_.end(), Error::NoSession);
    require(!session->second.isOusted, Error::AnotherDevice);
    require(isText(request.form), Error::BadRequest);
    const std::string id = http::findHeader(request.headers, "Request-Id").value_or("");
    auto& replies = session->second.replies;
    const auto earlier = std::ranges::find(replies, id, [](const auto& one) { return one.first; });
    if (!id.empty() && earlier != replies.end()) return *earlier->second;
    std::string reply;
    database.transact([&] {
      database.protect(session->second);
      const Call call{request.form, session->second, *this};
      reply = operation(call);
      if (call.draft) accounts.save(call.draft->nickname, *call.draft);
    });
    if (replies.size() == mostReplies) replies.pop_front();
    if (!id.empty()) replies.emplace_back(id, std::make_shared<const std::string>(reply));
    return reply;
  } catch (const Refusal& refusal) {
    return refusalOf(refusal);
  } catch (const DatabaseFailure& failure) {
    logError("the server can't save: " + std::string(failure.what()));
    return refusalOf({Error::CannotSave});
  }
}

void GameServer::answerLogin(const std::string& name, std::function<TestLogin(const Call&)> operation) {
  operations_[name] = [operation = std::move(operation)](const Call& call) { return toJson(operation(call)); };
  logins_.insert(name);
}

void GameServer::logIn(Session& session, const std::string& nickname) {
  database.afterwards([this, nickname, latest = &session] {
    const auto isEarlier = [&](const Session& other) { return &other != latest && other.nickname == nickname; };
    std::erase_if(sessions_,
                  [&](const auto& entry) { return isEarlier(entry.second) && entry.second.device == latest->device; });
    for (auto& [cookie, other] : sessions_) {
      if (!isEarlier(other)) continue;
      other.isOusted = true;
      other.replies.clear();  // one account can have thousands of such sessions
    }
  });
  sockets->closeSockets(std::exchange(session.nickname, nickname));
  sockets->closeSockets(nickname);
  session.ticket = newSecret();
}

const GameServer::Session* GameServer::sessionOf(const std::string& nickname) const {
  if (!accounts.find(nickname)) return nullptr;
  for (const auto& [cookie, session] : sessions_)
    if (session.nickname == nickname && !session.isOusted) return &session;
  return nullptr;
}

const Account& GameServer::createAccount(const std::string& nickname) {
  accounts.save(nickname, newAccount(nickname, tables));
  return *accounts.find(nickname);
}

std::vector<const Account*> GameServer::players() const {
  std::vector<const Account*> all;
  for (const auto& [nickname, account] : accounts.all()) all.push_back(&account);
  for (const Account& rival : rivals) all.push_back(&rival);
  return all;
}

const Account* GameServer::findPlayer(const std::string& nickname) const {
  if (const Account* const account = accounts.find(nickname)) return account;
  const auto rival = std::ranges::find(rivals, nickname, &Account::nickname);
  return rival == rivals.end() ? nullptr : &*rival;
}

bool GameServer::hasAccount(const std::string& nickname) const {
  return accounts.find(nickname) || accounts.unreadable().contains(nickname);
}

bool GameServer::isRival(const Account& player) const {
  const std::less<const Account*> isBefore;
  return !isBefore(&player, rivals.data()) && isBefore(&player, rivals.data() + rivals.size());
}

TestLogin GameServer::loginReply(Account& account) const {
  settleLeague(*this, account);
  keepUp(account, tables);
  TestLogin reply;
  static_cast<PlayerState&>(reply) = account;
  return reply;
}

// Creates a session. The client's public key can encrypt no more than 53 bytes, just enough for the session key with
// its name.
HttpServer::Response GameServer::exchangeKey(const HttpServer::Request& request) {
  const http::Fields& form = request.form;
  const std::optional<std::string> modulus = fromHex(valueOf(form, "modulus"));
  const std::optional<std::string> exponent = fromHex(valueOf(form, "exponent"));
  if (!modulus || !exponent || !isText(form)) return {.status = 400};
  const Session session{.key = newSecret(),
                        .packetBase = 1 + int(crc32(newSecret()) % 1000),
                        .device = valueOf(form, "machine_id"),
                        .host = http::findHeader(request.headers, "Host").value_or("")};
  ReqKey::BinResult key;
  key.map["key"] = session.key;
  ReqKey::SessionResult numbers;
  numbers.map["b_k"] = std::to_string(session.packetBase);

  ReqKey reply;
  const std::optional<std::string> bin = CipherManager::EncryptRSA(toJson(key), *modulus, *exponent);
  if (!bin) return {.status = 400};
  reply.bin = *bin;
  reply.s_id = Encrypt(numbers, session.key);
  const std::string cookie = newSecret();
  sessions_.erase(valueOf(request.cookies, cookieName));
  sessions_[cookie] = session;
  HttpServer::Response response = json(toJson(reply));
  response.headers.emplace_back("Set-Cookie", cookieName + ("=" + cookie) + "; Path=/");
  return response;
}
