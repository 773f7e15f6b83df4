// Encrypts records with the session key, for the field "bin" of requests and replies.
#pragma once

#include "core/base/cipher_manager.h"
#include "engine/base/ordered_map.h"
#include "engine/data/json.h"

// Throws if there is no valid key, so that nothing confidential is sent without encryption.
template <class Record>
std::string Encrypt(const Record& record, std::string_view key) {
  return CipherManager::AESEncrypt128NotUseSalt(engine::toJson(record), key).value();
}

// Returns nullopt if the text is damaged or was encrypted with another key.
template <class Record>
std::optional<Record> Decrypt(std::string_view text, std::string_view key) {
  const std::optional<std::string> json = CipherManager::AESDecrypt128NotUseSalt(text, key);
  Record record;
  if (!json || engine::fromJson(*json, record)) return std::nullopt;
  return record;
}

// Decrypted texts by name. The server sends this record encrypted.
struct EncryptedMap {
  engine::OrderedMap<std::string, std::string> map;
  FIELDS(map)

  // Returns an empty text if there is no such entry.
  std::string operator[](const std::string& name) const {
    const std::string* const entry = map.find(name);
    return entry ? *entry : "";
  }
};
