// Records under the session key, as requests and replies carry them in their field "bin".
#pragma once

#include "core/base/cipher_manager.h"
#include "engine/base/ordered_map.h"
#include "engine/data/json.h"

// Throws for a key that is none: nothing confidential goes out without one.
template <class Record>
std::string Encrypt(const Record& record, std::string_view key) {
  return CipherManager::AESEncrypt128NotUseSalt(engine::toJson(record), key).value();
}

// None for a damaged text, or one under another key.
template <class Record>
std::optional<Record> Decrypt(std::string_view text, std::string_view key) {
  const std::optional<std::string> json = CipherManager::AESDecrypt128NotUseSalt(text, key);
  Record record;
  if (!json || engine::fromJson(*json, record)) return std::nullopt;
  return record;
}

// What the server says so: texts by name.
struct EncryptedMap {
  engine::OrderedMap<std::string, std::string> map;
  FIELDS(map)

  // Empty when there is no such entry.
  std::string operator[](const std::string& name) const {
    const std::string* const entry = map.find(name);
    return entry ? *entry : "";
  }
};
