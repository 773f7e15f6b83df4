/*
 * Checks the encryption and compression helpers against fixed ciphertexts and by round trips.
 * Fixed values pin the format shared with other programs, while round trips cover what is random
 * or has no outside reference. Bad input is expected to give an empty result rather than an
 * exception.
 */
#include <gtest/gtest.h>

#include "core/base/cipher_manager.h"
#include "core/base/compress_util.h"
#include "engine/base/bytes.h"

using engine::toHex;

TEST(CipherTest, Aes256MatchesKnownCiphertext) {
  // `known` was computed by another program.
  const std::string text = R"({"id":"마렌"})", known = "cGYBtzUHePwolYRDdDM5emKgp/ut/WFJ87VMyUz2j1c=";
  EXPECT_EQ(CipherManager::AESEncrypt256ToBase64(text, "c7d20e5b"), known);
  EXPECT_EQ(CipherManager::AESDecrypt256ToBase64(known, "c7d20e5b"), text);
  // Padding adds a block even to an empty text: 16 bytes are 24 characters of Base64.
  EXPECT_EQ(CipherManager::AESEncrypt256ToBase64("", "any").size(), 24u);
  // Compared with the text instead of expecting a failure, since padding can look valid by chance
  // under a wrong key.
  EXPECT_NE(CipherManager::AESDecrypt256ToBase64(known, "another"), text);
  EXPECT_FALSE(CipherManager::AESDecrypt256ToBase64("no Base64", "c7d20e5b"));
  // Valid Base64, but its 3 bytes are not a whole block of 16.
  EXPECT_FALSE(CipherManager::AESDecrypt256ToBase64("cGYB", "c7d20e5b"));
}

// Keys and ciphertexts are hexadecimal here. A key is brought to 16 bytes: digits beyond the 32nd
// are dropped, and a short key such as the 4 bytes of "0A0B0C0D" is filled up.
TEST(CipherTest, SessionKeysAreTruncatedOrPadded) {
  const std::string key = "00112233445566778899aabbccddeeff", cipher = "1F9D7979B7239FD312A017103231859E";
  EXPECT_EQ(CipherManager::AESEncrypt128NotUseSalt("stage=7", key), cipher);
  EXPECT_EQ(CipherManager::AESDecrypt128NotUseSalt(cipher, key + "0123"), "stage=7");
  EXPECT_EQ(CipherManager::AESEncrypt128NotUseSalt("stage=7", "0A0B0C0D"), "016F50553AB06A888B8EEE66F2E583BE");
  EXPECT_EQ(CipherManager::AESEncrypt128NotUseSalt("", key)->size(), 32u);
  // An odd number of digits makes no whole bytes, so the key is refused.
  EXPECT_FALSE(CipherManager::AESEncrypt128NotUseSalt("stage=7", "0A0"));
  // Two digits less leave 15 bytes, which is no whole block.
  EXPECT_FALSE(CipherManager::AESDecrypt128NotUseSalt(cipher.substr(2), key));
}

TEST(CipherTest, RsaRoundTrip) {
  const RSAParameters key = CipherManager::CreateRSA();
  EXPECT_EQ(key.Modulus.size(), 64u);
  // Hexadecimal 11 is the public exponent 17.
  EXPECT_EQ(toHex(key.Exponent), "11");
  const auto close = [&](const std::string& text) {
    return CipherManager::EncryptRSA(text, key.Modulus, key.Exponent);
  };
  const std::string closed = close("0123456789ABCDEF").value();
  EXPECT_EQ(CipherManager::DecryptRSA(closed, key), "0123456789ABCDEF");
  // The modulus has 64 bytes and PKCS #1 v1.5 padding needs at least 11 of them, so 53 bytes is
  // the longest text that fits.
  EXPECT_TRUE(close(std::string(53, 'x')));
  EXPECT_FALSE(close(std::string(54, 'x')));
  EXPECT_FALSE(CipherManager::EncryptRSA("text", "", ""));
  EXPECT_NE(CipherManager::DecryptRSA(closed, CipherManager::CreateRSA()), "0123456789ABCDEF");
  EXPECT_FALSE(CipherManager::DecryptRSA("no hex", key));
}

TEST(CipherTest, CompressionRoundTrip) {
  for (const std::string& text : {std::string(), std::string("1:2&3"), std::string(100'000, 'x') + "마렌"})
    EXPECT_EQ(CompressUtil::Decompression(CompressUtil::Compression(text)), text);
  EXPECT_LT(CompressUtil::Compression(std::string(100'000, 'x')).size(), 200u);
  // Valid Base64 again, but the 3 bytes in it are not compressed data.
  EXPECT_FALSE(CompressUtil::Decompression("QUJD"));
}

TEST(CipherForms, Aes256AndGzipRoundTrip) {
  const std::string text = "마렌 and Oda";
  // Despite the two numbers in their names, these methods are a pair: one must undo the other.
  EXPECT_EQ(CipherManager::AESDecrypt128(CipherManager::AESEncrypt256(text, "word"), "word"), text);
  // Gzip data begins with the bytes 1F 8B 08, which are "H4sI" in Base64.
  EXPECT_TRUE(CompressUtil::CompressionGzip(text).starts_with("H4sI"));
  EXPECT_EQ(CompressUtil::DecompressionGzip(CompressUtil::CompressionGzip(text)), text);
}
