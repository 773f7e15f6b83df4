#include "engine/net/server_key.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/base/bytes.h"
#include "engine/net/address.h"
#include "engine/net/encryption.h"

namespace engine {

namespace {

constexpr std::string_view letters = "0123456789abcdefghjkmnpqrstvwxyz";  // five bits each
constexpr std::size_t keyLength = 26;

using PrivateKey = std::unique_ptr<EVP_PKEY, Release<EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Release<X509_free>>;
using Text = std::unique_ptr<BIO, Release<BIO_free>>;

template <class Result>
Result must(Result result) {
  if (!result) throw std::runtime_error("the server's key can't be used");
  return result;
}

PrivateKey readPrivateKey(const std::string& file) {
  const Text text(must(BIO_new_mem_buf(file.data(), int(file.size()))));
  return PrivateKey(must(PEM_read_bio_PrivateKey(text.get(), nullptr, nullptr, nullptr)));
}

// None for a key of an unknown kind, which a stranger may show.
std::string lettersOf(EVP_PKEY* key) {
  unsigned char* bytes = nullptr;
  const int size = i2d_PUBKEY(key, &bytes);
  if (size <= 0) return "";
  const std::string digest = sha256({reinterpret_cast<const char*>(bytes), std::size_t(size)});
  OPENSSL_free(bytes);
  std::string text;
  for (std::size_t bit = 0; text.size() < keyLength; bit += 5) {
    const unsigned two = std::uint8_t(digest[bit / 8]) << 8 | std::uint8_t(digest[bit / 8 + 1]);
    text += letters[two >> (11 - bit % 8) & 31];
  }
  return text;
}

bool isVouchedFor(X509_STORE_CTX* chain, X509* certificate, const std::string& host) {
  return X509_verify_cert(chain) == 1 && (X509_check_host(certificate, host.data(), host.size(), 0, nullptr) == 1 ||
                                          X509_check_ip_asc(certificate, host.c_str(), 0) == 1);
}

// OpenSSL asks this in the place of its own check.
int judge(X509_STORE_CTX* chain, void* given) {
  Judge& side = *static_cast<Judge*>(given);
  X509* const certificate = X509_STORE_CTX_get0_cert(chain);
  const std::string key = lettersOf(X509_get0_pubkey(certificate));
  const bool isRight = side.expected.empty() ? isVouchedFor(chain, certificate, side.host) : key == side.expected;
  if (!isRight) side.refused = key;
  X509_STORE_CTX_set_error(chain, isRight ? X509_V_OK : X509_V_ERR_APPLICATION_VERIFICATION);
  return isRight;
}

// Clients of ours never ask for other keys within a connection, which costs the server much and them nothing.
void refuseNewKeys(int isSent, int, int kind, const void* message, std::size_t size, SSL* connection, void*) {
  if (!isSent && kind == SSL3_RT_HANDSHAKE && size > 0 && *static_cast<const char*>(message) == SSL3_MT_KEY_UPDATE)
    SSL_set_shutdown(connection, SSL_SENT_SHUTDOWN | SSL_RECEIVED_SHUTDOWN);  // as if it had said goodbye
}

}  // namespace

std::optional<std::string> readServerKey(std::string_view text) {
  std::string key;
  for (char letter : text) {
    if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
    if (letter == 'o') letter = '0';
    if (letter == 'i' || letter == 'l') letter = '1';
    if (letters.find(letter) == letters.npos) return std::nullopt;
    key += letter;
  }
  return key.size() == keyLength ? std::optional(key) : std::nullopt;
}

std::map<std::string, std::string>& expectedKeys() {
  static std::map<std::string, std::string> keys;
  return keys;
}

std::string expectedKeyOf(const http::Address& server) {
  const auto known = expectedKeys().find(server.place());
  return known == expectedKeys().end() ? "" : known->second;
}

std::string makePrivateKey() {
  const PrivateKey key(must(EVP_EC_gen("P-256")));
  const Text text(must(BIO_new(BIO_s_mem())));
  must(PEM_write_bio_PrivateKey(text.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr));
  char* bytes = nullptr;
  const long size = BIO_get_mem_data(text.get(), &bytes);
  return {bytes, std::size_t(size)};
}

std::string keyOf(const std::string& privateKey) { return lettersOf(readPrivateKey(privateKey).get()); }

void Judge::watch(SSL_CTX* context) {
  SSL_CTX_set_verify(context, SSL_VERIFY_PEER, nullptr);
  SSL_CTX_set_options(context, SSL_OP_NO_RENEGOTIATION);  // nobody is judged later
  SSL_CTX_set_cert_verify_callback(context, judge, this);
}

// The certificate says nothing but the key: nobody looks at its name or its days.
void holdKey(SSL_CTX* context, const std::string& privateKey) {
  const PrivateKey key = readPrivateKey(privateKey);
  const Certificate certificate(must(X509_new()));
  X509* const page = certificate.get();
  must(X509_set_version(page, X509_VERSION_3));
  must(ASN1_INTEGER_set(X509_get_serialNumber(page), 1));
  must(ASN1_TIME_set_string_X509(X509_getm_notBefore(page), "19700101000000Z"));
  must(ASN1_TIME_set_string_X509(X509_getm_notAfter(page), "99991231235959Z"));
  const auto* const name = reinterpret_cast<const unsigned char*>("server");  // the web library wants one
  must(X509_NAME_add_entry_by_txt(X509_get_subject_name(page), "CN", MBSTRING_ASC, name, -1, -1, 0));
  must(X509_set_issuer_name(page, X509_get_subject_name(page)));
  must(X509_set_pubkey(page, key.get()));
  must(X509_sign(page, key.get(), EVP_sha256()));
  must(SSL_CTX_use_certificate(context, page));
  must(SSL_CTX_use_PrivateKey(context, key.get()));
  must(SSL_CTX_set_min_proto_version(context, TLS1_3_VERSION));
  // A client chooses among these. The others take the server up to a hundred times as long, and him nothing.
  const int quick[] = {NID_X25519, NID_X9_62_prime256v1};
  must(SSL_CTX_set1_groups(context, quick, std::size(quick)));
  SSL_CTX_set_msg_callback(context, refuseNewKeys);
}

}  // namespace engine
