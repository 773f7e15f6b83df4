// Enciphers the settings file and what requests carry. Hex and Base64 texts come from engine/base/bytes.h.
// What comes from outside may be damaged or made for another key: reading it gives none then.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct evp_pkey_st;

// Big-endian bytes.
struct RSAParameters {
  std::string Modulus;
  std::string Exponent;
  std::shared_ptr<evp_pkey_st> pair;  // with all private parts
};

class CipherManager {
 public:
  // Under a pass phrase. The same text always gives the same Base64 text.
  static std::string AESEncrypt256ToBase64(std::string_view InputText, std::string_view Password);
  static std::optional<std::string> AESDecrypt256ToBase64(std::string_view InputText, std::string_view Password);
  // The same key, each block by itself, as hex. The two that say 128 are no others.
  static std::string AESEncrypt256(std::string_view InputText, std::string_view Password);
  static std::optional<std::string> AESDecrypt256(std::string_view InputText, std::string_view Password);
  static constexpr auto AESEncrypt128 = AESEncrypt256;
  static constexpr auto AESDecrypt128 = AESDecrypt256;

  // Under a session key in hex, of which 16 bytes count; a shorter one is filled up with zeros. None for a key that is
  // no hex text.
  static std::optional<std::string> AESEncrypt128NotUseSalt(std::string_view textToEncrypt, std::string_view key);
  static std::optional<std::string> AESDecrypt128NotUseSalt(std::string_view textToDecrypt, std::string_view key);

  // For the exchange of the session key.
  static RSAParameters CreateRSA();
  // With somebody's public key, as hex. None for a key that is none, or too small for the text.
  static std::optional<std::string> EncryptRSA(std::string_view text, std::string_view Modulus,
                                               std::string_view Exponent);
  // What was made for another key can also read as noise.
  static std::optional<std::string> DecryptRSA(std::string_view decryptData, const RSAParameters& parameters);
};
