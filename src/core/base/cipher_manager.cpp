/*
 * Wraps OpenSSL's AES and RSA for texts. The functions with a password turn the text into UTF-16,
 * derive the key by repeated hashing, encrypt, and write Base64 or hex; decryption undoes this and
 * gives nullopt if the encoding or the padding is invalid. The NotUseSalt pair takes its key
 * directly and leaves the text's bytes as they are. For RSA, the Modulus and Exponent from
 * CreateRSA are enough for EncryptRSA, while DecryptRSA needs the pair itself.
 */
#include "core/base/cipher_manager.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>
#include <openssl/rsa.h>

#include <stdexcept>

#include "engine/base/bytes.h"
#include "engine/base/utf16.h"

using namespace engine;

namespace {

using Context = std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)>;

const unsigned char* bytesOf(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* bytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// Encrypts or decrypts with PKCS padding. nullopt if the decrypted text has no valid padding: usually it was made
// with another key, or is incomplete.
std::optional<std::string> aes(bool encrypt, const EVP_CIPHER* cipher, std::string_view key, std::string_view vector,
                               std::string_view input) {
  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                EVP_CIPHER_CTX_free);
  // OpenSSL gets only pointers here, so key and vector must be as long as the cipher demands: 32
  // or 16 bytes of key, and 16 of vector for CBC. ECB ignores the vector.
  if (!EVP_CipherInit_ex(context.get(), cipher, nullptr, bytesOf(key), bytesOf(vector), encrypt))
    throw std::runtime_error("the cipher is not available");
  // Padding adds 1 to 16 bytes: 5 bytes of input become 16, and 16 become 32.
  std::string output(input.size() + 16, '\0');
  int size = 0, last = 0;
  // The final call writes behind the first `size` bytes. In decryption it is the step that checks
  // the padding.
  if (!EVP_CipherUpdate(context.get(), bytesOf(output), &size, bytesOf(input), int(input.size())) ||
      !EVP_CipherFinal_ex(context.get(), bytesOf(output) + size, &last))
    return std::nullopt;
  output.resize(std::size_t(size + last));
  return output;
}

// Derives 32 bytes of key and 16 of the initialization vector. Stored files depend on every step.
std::string keyMaterial(std::string_view password) {
  // The salt is the password's length in UTF-16 units: "abcd" is hashed as "abcd4".
  const std::string salt = std::to_string(utf16Length(password));
  std::string seed = std::string(password) + salt;
  for (int i = 0; i < 99; ++i) seed = sha1(seed);
  // The first part is the hundredth hash of the chain. A SHA-1 digest has 20 bytes, so the 48
  // needed take three; the last 12 of the 60 are not used.
  return sha1(seed) + sha1("1" + seed) + sha1("2" + seed);
}

std::optional<std::string> aes256(bool encrypt, std::string_view input, std::string_view password,
                                  const EVP_CIPHER* cipher = EVP_aes_256_cbc()) {
  const std::string material = keyMaterial(password);
  return aes(encrypt, cipher, std::string_view(material).substr(0, 32), std::string_view(material).substr(32, 16),
             input);
}

std::optional<std::string> aes128(bool encrypt, std::string_view input, std::string_view hexKey) {
  std::optional<std::string> key = fromHex(hexKey);
  if (!key) return std::nullopt;
  key->resize(16);
  return aes(encrypt, EVP_aes_128_ecb(), *key, {}, input);
}

std::string numberOf(const EVP_PKEY& key, const char* name) {
  BIGNUM* number = nullptr;
  // With a null pointer passed in, OpenSSL allocates the number, so it is freed below. The bytes
  // have no leading zeros: an exponent of 17 becomes the single byte 0x11.
  EVP_PKEY_get_bn_param(&key, name, &number);
  std::string bytes(std::size_t(BN_num_bytes(number)), '\0');
  BN_bn2bin(number, bytesOf(bytes));
  BN_free(number);
  return bytes;
}

}  // namespace

std::string CipherManager::AESEncrypt256ToBase64(std::string_view InputText, std::string_view Password) {
  // "abc" is 6 bytes in UTF-16, padded to 16, which makes 24 characters of Base64. value() throws
  // if the encryption fails.
  return toBase64(aes256(true, toUtf16Bytes(InputText), Password).value());
}

std::optional<std::string> CipherManager::AESDecrypt256ToBase64(std::string_view InputText, std::string_view Password) {
  const std::optional<std::string> bytes = fromBase64(InputText);
  const std::optional<std::string> text = bytes ? aes256(false, *bytes, Password) : std::nullopt;
  return text ? std::optional(fromUtf16Bytes(*text)) : std::nullopt;
}

std::string CipherManager::AESEncrypt256(std::string_view InputText, std::string_view Password) {
  return toHex(aes256(true, toUtf16Bytes(InputText), Password, EVP_aes_256_ecb()).value());
}

std::optional<std::string> CipherManager::AESDecrypt256(std::string_view InputText, std::string_view Password) {
  const std::optional<std::string> bytes = fromHex(InputText);
  const std::optional<std::string> text = bytes ? aes256(false, *bytes, Password, EVP_aes_256_ecb()) : std::nullopt;
  return text ? std::optional(fromUtf16Bytes(*text)) : std::nullopt;
}

std::optional<std::string> CipherManager::AESEncrypt128NotUseSalt(std::string_view textToEncrypt,
                                                                  std::string_view key) {
  // The text goes in as its own bytes, not as UTF-16, so the receiver must not convert it either.
  const std::optional<std::string> bytes = aes128(true, textToEncrypt, key);
  return bytes ? std::optional(toHex(*bytes)) : std::nullopt;
}

std::optional<std::string> CipherManager::AESDecrypt128NotUseSalt(std::string_view textToDecrypt,
                                                                  std::string_view key) {
  const std::optional<std::string> bytes = fromHex(textToDecrypt);
  return bytes ? aes128(false, *bytes, key) : std::nullopt;
}

RSAParameters CipherManager::CreateRSA() {
  // 512 bits make a modulus of 64 bytes. The padding needs at least 11 of them, so a text can have
  // up to 53 bytes.
  std::size_t bits = 512;
  unsigned exponent = 17;
  // The parameters point to the two local variables, which must exist until the pair is generated.
  const OSSL_PARAM wanted[] = {OSSL_PARAM_construct_size_t(OSSL_PKEY_PARAM_RSA_BITS, &bits),
                               OSSL_PARAM_construct_uint(OSSL_PKEY_PARAM_RSA_E, &exponent), OSSL_PARAM_construct_end()};
  const Context context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr), EVP_PKEY_CTX_free);
  EVP_PKEY* pair = nullptr;
  if (EVP_PKEY_keygen_init(context.get()) <= 0 || EVP_PKEY_CTX_set_params(context.get(), wanted) <= 0 ||
      EVP_PKEY_generate(context.get(), &pair) <= 0)
    throw std::runtime_error("no keys can be made");
  return {numberOf(*pair, OSSL_PKEY_PARAM_RSA_N), numberOf(*pair, OSSL_PKEY_PARAM_RSA_E), {pair, EVP_PKEY_free}};
}

// Modulus and Exponent are raw bytes as in RSAParameters, not hex; only the result is hex.
std::optional<std::string> CipherManager::EncryptRSA(std::string_view text, std::string_view Modulus,
                                                     std::string_view Exponent) {
  const auto number = [](std::string_view bytes) {
    return std::unique_ptr<BIGNUM, decltype(&BN_free)>(BN_bin2bn(bytesOf(bytes), int(bytes.size()), nullptr), BN_free);
  };
  const auto modulus = number(Modulus), exponent = number(Exponent);
  const std::unique_ptr<OSSL_PARAM_BLD, decltype(&OSSL_PARAM_BLD_free)> parts(OSSL_PARAM_BLD_new(),
                                                                              OSSL_PARAM_BLD_free);
  // The builder keeps pointers to both numbers, so they must live until OSSL_PARAM_BLD_to_param
  // has copied them.
  OSSL_PARAM_BLD_push_BN(parts.get(), OSSL_PKEY_PARAM_RSA_N, modulus.get());
  OSSL_PARAM_BLD_push_BN(parts.get(), OSSL_PKEY_PARAM_RSA_E, exponent.get());
  const std::unique_ptr<OSSL_PARAM, decltype(&OSSL_PARAM_free)> parameters(OSSL_PARAM_BLD_to_param(parts.get()),
                                                                           OSSL_PARAM_free);
  const Context making(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr), EVP_PKEY_CTX_free);
  EVP_PKEY* made = nullptr;
  if (EVP_PKEY_fromdata_init(making.get()) <= 0 ||
      EVP_PKEY_fromdata(making.get(), &made, EVP_PKEY_PUBLIC_KEY, parameters.get()) <= 0)
    return std::nullopt;
  const std::shared_ptr<EVP_PKEY> key(made, EVP_PKEY_free);

  const Context context(EVP_PKEY_CTX_new_from_pkey(nullptr, key.get(), nullptr), EVP_PKEY_CTX_free);
  std::string output(std::size_t(EVP_PKEY_get_size(key.get())), '\0');
  std::size_t size = output.size();
  // A text that leaves no room for the padding fails here. The padding is random, so the same text
  // gives a different result each time.
  if (EVP_PKEY_encrypt_init(context.get()) <= 0 ||
      EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) <= 0 ||
      EVP_PKEY_encrypt(context.get(), bytesOf(output), &size, bytesOf(text), text.size()) <= 0)
    return std::nullopt;
  output.resize(size);
  return toHex(output);
}

std::optional<std::string> CipherManager::DecryptRSA(std::string_view decryptData, const RSAParameters& parameters) {
  const std::optional<std::string> bytes = fromHex(decryptData);
  if (!bytes) return std::nullopt;
  const Context context(EVP_PKEY_CTX_new_from_pkey(nullptr, parameters.pair.get(), nullptr), EVP_PKEY_CTX_free);
  // The decrypted text is never longer than the modulus. The call sets `size` to the real length,
  // and the resize below cuts the rest.
  std::string text(parameters.Modulus.size(), '\0');
  std::size_t size = text.size();
  if (EVP_PKEY_decrypt_init(context.get()) <= 0 ||
      EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) <= 0 ||
      EVP_PKEY_decrypt(context.get(), bytesOf(text), &size, bytesOf(*bytes), bytes->size()) <= 0)
    return std::nullopt;
  text.resize(size);
  return text;
}
