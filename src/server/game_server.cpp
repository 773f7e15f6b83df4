#include "server/game_server.h"

#include <openssl/rand.h>

#include "engine/base/bytes.h"
#include "engine/base/number.h"
#include "net/account_requests.h"
#include "net/req_key.h"
#include "net/session_requests.h"
#include "server/lineup_answers.h"

using namespace engine;

namespace {

constexpr const char* cookieName = "session";

std::string secret() {
  std::string bytes(16, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(bytes.size())) != 1)
    throw std::runtime_error("no random numbers");
  return toHex(bytes);
}

std::string valueOf(const http::Fields& fields, std::string_view name) {
  const std::string* const value = http::find(fields, name);
  return value ? *value : "";
}

HttpServer::Response json(std::string body) { return {.body = std::move(body), .type = "application/json"}; }

}  // namespace

std::string GameServer::Call::text(std::string_view name) const { return valueOf(form, name); }
int GameServer::Call::number(std::string_view name) const { return parseInt(text(name)).value_or(0); }

GameServer::GameServer() {
  answer<SessionCheck>([](const Call&, SessionCheck& reply) { reply.connect = true; });
  answer<PushChange>([](const Call& call, PushChange& reply) {
    for (const auto& [kind, agreed] : {std::pair("advertising", &reply.advertising),
                                       {"notice", &reply.notice},
                                       {"mission_complete", &reply.mission_complete}})
      if (call.text("kind") == kind) *agreed = call.text("agree");
  });
  answerLineups(*this);
}

HttpServer::Response GameServer::operator()(const HttpServer::Request& request) {
  const std::string name = request.path.substr(request.path.rfind('/') + 1);
  if (name == HttpAgent::NAME<ReqKey>()) return exchangeKey(request.form);
  const auto operation = operations_.find(name);
  if (operation == operations_.end()) return {.status = 404};
  const auto session = sessions_.find(valueOf(request.cookies, cookieName));
  if (session == sessions_.end()) return json(R"({"E":"6"})");
  return json(operation->second({request.form, session->second}));
}

// The client's public key can carry no more than 53 bytes, which a session key with its name just fits.
HttpServer::Response GameServer::exchangeKey(const http::Fields& form) {
  const std::optional<std::string> modulus = fromHex(valueOf(form, "modulus"));
  const std::optional<std::string> exponent = fromHex(valueOf(form, "exponent"));
  if (!modulus || !exponent) return {.status = 400};
  const Session session{secret(), 1 + int(crc32(secret()) % 1000)};
  ReqKey::BinResult key;
  key.map["key"] = session.key;
  ReqKey::SessionResult numbers;
  numbers.map["b_k"] = std::to_string(session.packetBase);

  ReqKey reply;
  const std::optional<std::string> bin = CipherManager::EncryptRSA(toJson(key), *modulus, *exponent);
  if (!bin) return {.status = 400};
  reply.bin = *bin;
  reply.s_id = Encrypt(numbers, session.key);
  const std::string cookie = secret();
  sessions_[cookie] = session;
  HttpServer::Response response = json(toJson(reply));
  response.headers = {{"Set-Cookie", cookieName + ("=" + cookie) + "; Path=/"}};
  return response;
}
