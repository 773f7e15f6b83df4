// Encrypts the settings file and contents of requests. Functions for hex and Base64 are in engine/base/bytes.h.
// Decryption returns nullopt if the result has no valid padding. There is no checksum, so damaged input or another key
// can also give a wrong text.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct evp_pkey_st;

// The numbers are big-endian bytes.
struct RSAParameters {
  std::string Modulus;
  std::string Exponent;
  std::shared_ptr<evp_pkey_st> pair;  // includes the private key
};

class CipherManager {
 public:
  // AES-256-CBC with a key made of the password, as Base64. The same text always gives the same result.
  static std::string AESEncrypt256ToBase64(std::string_view InputText, std::string_view Password);
  static std::optional<std::string> AESDecrypt256ToBase64(std::string_view InputText, std::string_view Password);
  // AES-256-ECB with the same key, as hex. AESEncrypt128 and AESDecrypt128 do the same.
  static std::string AESEncrypt256(std::string_view InputText, std::string_view Password);
  static std::optional<std::string> AESDecrypt256(std::string_view InputText, std::string_view Password);
  static constexpr auto AESEncrypt128 = AESEncrypt256;
  static constexpr auto AESDecrypt128 = AESDecrypt256;

  // AES-128-ECB with a session key in hex. Only its first 16 bytes count; a shorter key is padded with zeros. nullopt
  // if the key isn't valid hex.
  static std::optional<std::string> AESEncrypt128NotUseSalt(std::string_view textToEncrypt, std::string_view key);
  static std::optional<std::string> AESDecrypt128NotUseSalt(std::string_view textToDecrypt, std::string_view key);

  // RSA, for the exchange of the session key.
  static RSAParameters CreateRSA();
  // Encrypts with a public key, as hex. nullopt if the key is invalid, or too small for the text.
  static std::optional<std::string> EncryptRSA(std::string_view text, std::string_view Modulus,
                                               std::string_view Exponent);
  // Text that was encrypted for another key can also decrypt to random bytes.
  static std::optional<std::string> DecryptRSA(std::string_view decryptData, const RSAParameters& parameters);
};
