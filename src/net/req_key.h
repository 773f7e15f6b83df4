// Gets a session key from the server. Later requests encrypt their confidential fields with it:
//
//   {"bin", ReqKey::Encrypt(BinParameters{stage_id, Credentials().device()})}
#pragma once

#include "net/encrypted.h"
#include "net/server_request.h"

struct ReqKey : ServerRequest<ReqKey> {
  std::string bin;   // the session key, encrypted for `rp`
  std::string s_id;  // the base of the packet numbers, encrypted with the session key
  FIELDS_WITH(HttpHandler, bin, s_id)

  using BinResult = EncryptedMap;      // has the entry "key"
  using SessionResult = EncryptedMap;  // has the entry "b_k", the base of the packet numbers

  static constexpr const char* protocol = "20161128";
  static inline std::string AuthKey;  // hex; empty until the first exchange. Must not be logged or saved

  static void Request(const std::string& version, const Callback& callback);
  void Succeed() override;
  void Failed() override;

  template <class Record>
  static std::string Encrypt(const Record& record) {
    if (AuthKey.empty()) throw std::logic_error("there is no session key yet");
    return ::Encrypt(record, AuthKey);
  }

 private:
  RSAParameters rp;  // the key pair of this exchange, as a late reply can belong to an earlier one
};
