#include "net/req_key.h"

#include "engine/app/app.h"
#include "engine/base/bytes.h"
#include "engine/base/number.h"

using namespace engine;

void ReqKey::Request(const std::string& version, const Callback& callback) {
  if (HttpAgent::awaited<ReqKey>()) return;
  ReqKey record;
  record.rp = CipherManager::CreateRSA();
  HttpAgent::NEW()->RequestAuthAnsSession({{"v", version},
                                           {"version", protocol},
                                           {"modulus", toHex(record.rp.Modulus)},
                                           {"exponent", toHex(record.rp.Exponent)}},
                                          callback, record);
}

// Key and packet numbers belong together: either both are new, or neither.
void ReqKey::Succeed() {
  BinResult key;
  const std::optional<std::string> json = CipherManager::DecryptRSA(bin, rp);
  if (!json || fromJson(*json, key) || key["key"].empty()) throw UnreadableReply("no session key");
  const std::optional<SessionResult> session = Decrypt<SessionResult>(s_id, key["key"]);
  const std::optional<int> packetBase = session ? parseInt((*session)["b_k"]) : std::nullopt;
  if (!packetBase) throw UnreadableReply("no packet number");
  AuthKey = key["key"];
  HttpAgent::SET_PACKET_NUMBER(*packetBase);
}

void ReqKey::Failed() { WarnOfError(*this, quit); }
