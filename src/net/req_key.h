// Agrees with the server on the session's key, which from then on protects what is confidential:
//
//   {"bin", ReqKey::Encrypt(BinParameters{stage_id, Credentials().device()})}
#pragma once

#include "net/encrypted.h"
#include "net/server_request.h"

struct ReqKey : ServerRequest<ReqKey> {
  std::string bin;   // the key, for the pair that the request was made with
  std::string s_id;  // the base of the packet numbers, under the key
  FIELDS_WITH(HttpHandler, bin, s_id)

  using BinResult = EncryptedMap;      // "key"
  using SessionResult = EncryptedMap;  // "b_k"

  static constexpr const char* protocol = "20161128";
  static inline std::string AuthKey;  // hex; empty until the first exchange. For no log and no file

  static void Request(const std::string& version, const Callback& callback);
  void Succeed() override;
  void Failed() override;

  template <class Record>
  static std::string Encrypt(const Record& record) {
    if (AuthKey.empty()) throw std::logic_error("there is no session key yet");
    return ::Encrypt(record, AuthKey);
  }

 private:
  RSAParameters rp;  // of this exchange: a late reply to an earlier one must not meet the pair of another
};
