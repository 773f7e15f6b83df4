#include "engine/net/server_key.h"

#include <openssl/hmac.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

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

// Returns the letters by which clients know a public key; empty if the key is of an unknown kind.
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

// ---- Proof that a client knows the server's key
// An extension of the ClientHello, HMAC-SHA256(key, client random). The server checks it before any other work, so
// other clients cost it next to nothing. An attacker who has recorded a ClientHello can use its random and proof
// again, and is then allowed to connect. But he can't read recorded traffic, and each account needs its own
// credentials.

constexpr unsigned proofExtension = 65'300;  // from the range for private use
constexpr std::size_t randomSize = 32, proofSize = 32;

std::string proofFor(const std::string& key, const unsigned char* random) {
  std::string proof(proofSize, '\0');
  HMAC(EVP_sha256(), key.data(), int(key.size()), random, randomSize, reinterpret_cast<unsigned char*>(proof.data()),
       nullptr);
  return proof;
}

int addProof(SSL* connection, unsigned, unsigned, const unsigned char** bytes, std::size_t* size, X509*, std::size_t,
             int*, void* verifier) {
  PeerVerifier& client = *static_cast<PeerVerifier*>(verifier);
  unsigned char random[randomSize];
  SSL_get_client_random(connection, random, randomSize);
  client.proof = proofFor(client.key, random);
  *bytes = reinterpret_cast<const unsigned char*>(client.proof.data());
  *size = client.proof.size();
  return 1;
}

int checkProof(SSL* connection, int* alert, void* key) {
  const unsigned char *random = nullptr, *proof = nullptr;
  std::size_t size = 0;
  if (SSL_client_hello_get0_random(connection, &random) == randomSize &&
      SSL_client_hello_get0_ext(connection, proofExtension, &proof, &size) && size == proofSize &&
      CRYPTO_memcmp(proofFor(*static_cast<const std::string*>(key), random).data(), proof, proofSize) == 0)
    return SSL_CLIENT_HELLO_SUCCESS;
  *alert = SSL_AD_ACCESS_DENIED;
  return SSL_CLIENT_HELLO_ERROR;
}

// ---- Certificates

bool hasValidCertificate(X509_STORE_CTX* chain, X509* certificate, const std::string& host) {
  return X509_verify_cert(chain) == 1 && (X509_check_host(certificate, host.data(), host.size(), 0, nullptr) == 1 ||
                                          X509_check_ip_asc(certificate, host.c_str(), 0) == 1);
}

// Replaces OpenSSL's own check.
int verify(X509_STORE_CTX* chain, void* verifier) {
  const PeerVerifier& client = *static_cast<PeerVerifier*>(verifier);
  X509* const certificate = X509_STORE_CTX_get0_cert(chain);
  const bool isRight = client.key.empty() ? hasValidCertificate(chain, certificate, client.host)
                                          : lettersOf(X509_get0_pubkey(certificate)) == client.key;
  X509_STORE_CTX_set_error(chain, isRight ? X509_V_OK : X509_V_ERR_APPLICATION_VERIFICATION);
  return isRight;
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

void PeerVerifier::attachTo(SSL_CTX* context) {
  SSL_CTX_set_verify(context, SSL_VERIFY_PEER, nullptr);
  SSL_CTX_set_options(context, SSL_OP_NO_RENEGOTIATION);  // the verifier may be destroyed by then
  SSL_CTX_set_cert_verify_callback(context, verify, this);
  if (!key.empty())
    SSL_CTX_add_custom_ext(context, proofExtension, SSL_EXT_CLIENT_HELLO, addProof, nullptr, this, nullptr, nullptr);
}

// Clients only look at the certificate's key, not at its name or dates.
void useServerKey(SSL_CTX* context, const std::string& privateKey, const std::string& key) {
  const PrivateKey pair = readPrivateKey(privateKey);
  const Certificate certificate(must(X509_new()));
  X509* const page = certificate.get();
  must(X509_set_version(page, X509_VERSION_3));
  must(ASN1_INTEGER_set(X509_get_serialNumber(page), 1));
  must(ASN1_TIME_set_string_X509(X509_getm_notBefore(page), "19700101000000Z"));
  must(ASN1_TIME_set_string_X509(X509_getm_notAfter(page), "99991231235959Z"));
  const auto* const name = reinterpret_cast<const unsigned char*>("server");  // libcurl wants one
  must(X509_NAME_add_entry_by_txt(X509_get_subject_name(page), "CN", MBSTRING_ASC, name, -1, -1, 0));
  must(X509_set_issuer_name(page, X509_get_subject_name(page)));
  must(X509_set_pubkey(page, pair.get()));
  must(X509_sign(page, pair.get(), EVP_sha256()));
  must(SSL_CTX_use_certificate(context, page));
  must(SSL_CTX_use_PrivateKey(context, pair.get()));
  must(SSL_CTX_set_min_proto_version(context, TLS1_3_VERSION));
  must(SSL_CTX_add_custom_ext(context, proofExtension, SSL_EXT_CLIENT_HELLO, nullptr, nullptr, nullptr, nullptr,
                              nullptr));
  SSL_CTX_set_client_hello_cb(context, checkProof, const_cast<std::string*>(&key));
}

}  // namespace engine
