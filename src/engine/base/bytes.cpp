/*
 * Converts bytes to and from hex and base64, hashes them, and packs them with bzip2 or zlib. The
 * two unpackers share one loop that enforces the limit: each opens its library's stream, hands the
 * loop a step that translates the library's result codes, and closes the stream afterwards.
 * Malformed input gives nullopt, whereas a lack of memory or random numbers throws.
 */
#include "engine/base/bytes.h"

#include <bzlib.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <stdexcept>

#include "engine/base/text.h"

namespace engine {

namespace {

std::string hex(std::string_view bytes, const char* digits) {
  std::string text;
  text.reserve(bytes.size() * 2);
  // The bytes must be unsigned: a negative char would give a negative index into the digits. 0x4A
  // gives digits 4 and 10, so "4A".
  for (const unsigned char byte : bytes) {
    text += digits[byte >> 4];
    text += digits[byte & 15];
  }
  return text;
}

std::string digest(const EVP_MD* kind, std::string_view bytes) {
  unsigned char result[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  if (!EVP_Digest(bytes.data(), bytes.size(), result, &size, kind, nullptr))
    throw std::runtime_error("the hash is not available");
  return {reinterpret_cast<const char*>(result), size};
}

enum class Step { More, End, Damaged };

// Unpacks block by block: each call of `step` fills one. zlib's and bzip2's streams have the same fields. Returns
// nullopt if the data is damaged, cut short or larger than `limit`.
template <class Stream, class Call>
std::optional<std::string> unpack(Stream& stream, std::string_view packed, std::size_t limit, Call step) {
  std::string bytes;
  char block[32 * 1024];
  stream.next_in = reinterpret_cast<decltype(stream.next_in)>(const_cast<char*>(packed.data()));
  // The whole input is handed over at once, so a step that yields nothing can't be waiting for
  // more of it.
  stream.avail_in = unsigned(packed.size());
  for (Step last = Step::More; last != Step::End;) {
    stream.next_out = reinterpret_cast<decltype(stream.next_out)>(block);
    stream.avail_out = sizeof block;
    last = step(stream);
    // The library lowers avail_out by what it wrote, so the difference is what this step produced.
    const std::size_t count = sizeof block - stream.avail_out;
    // An empty block is fine together with End, as the previous block may have held the last
    // bytes. With More it means that the input ran out before the stream's end, and the loop would
    // never finish.
    const bool cutShort = last == Step::More && count == 0;
    // Checked before appending, so the result never grows beyond the limit; exactly `limit` bytes
    // are still accepted.
    if (last == Step::Damaged || cutShort || bytes.size() + count > limit) return std::nullopt;
    bytes.append(block, count);
  }
  return bytes;
}

}  // namespace

std::string toHex(std::string_view bytes) { return hex(bytes, "0123456789ABCDEF"); }
std::string toLowerHex(std::string_view bytes) { return hex(bytes, "0123456789abcdef"); }

std::optional<std::string> fromHex(std::string_view text) {
  // An odd length can't be whole bytes. It also keeps text[i + 1] below within the text.
  if (text.size() % 2 != 0) return std::nullopt;
  std::string bytes;
  for (std::size_t i = 0; i < text.size(); i += 2) {
    const int high = hexDigit(text[i]), low = hexDigit(text[i + 1]);
    if (high < 0 || low < 0) return std::nullopt;
    bytes += char(high << 4 | low);
  }
  return bytes;
}

std::string toBase64(std::string_view bytes) {
  // Each started group of 3 bytes takes 4 letters: 4 bytes need (4 + 2) / 3 * 4 = 8, plus the
  // closing zero, which the resize below cuts off again.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library adds a closing zero
  const int size = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                   reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
  text.resize(std::size_t(size));
  return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
  // EVP_DecodeBlock ignores spaces and reads padding anywhere as zeros, so both are checked here.
  const std::size_t letters = text.find_last_not_of('=') + 1;
  // If there are only "=" signs or no text, find_last_not_of returns npos and adding 1 wraps to 0.
  // So an empty text passes and gives no bytes, while "====" has a padding of 4 and is refused.
  const std::size_t padding = text.size() - letters;
  if (text.size() % 4 != 0 || padding > 2) return std::nullopt;
  for (const char c : text.substr(0, letters))
    if (!(c >= 'A' && c <= 'Z') && !(c >= 'a' && c <= 'z') && !(c >= '0' && c <= '9') && c != '+' && c != '/')
      return std::nullopt;

  std::string bytes(text.size() / 4 * 3, '\0');
  EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), reinterpret_cast<const unsigned char*>(text.data()),
                  int(text.size()));
  // The library decodes padding to zero bytes, which are removed here: "TQ==" gives 3 bytes, of
  // which 1 remains.
  bytes.resize(bytes.size() - padding);
  return bytes;
}

std::uint32_t crc32(std::string_view bytes) {
  // crc32_z takes the length as a size_t, while zlib's plain crc32 takes only an unsigned int.
  return std::uint32_t(::crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

std::string sha1(std::string_view bytes) { return digest(EVP_sha1(), bytes); }
std::string sha256(std::string_view bytes) { return digest(EVP_sha256(), bytes); }
std::string newSecret() {
  std::string bytes(16, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(bytes.size())) != 1)
    throw std::runtime_error("no random numbers");
  return toHex(bytes);
}

// Cuts the 32 raw bytes to 16 before they become hex, which gives 32 digits. Cutting the hex to 16
// would keep only 64 bits.
std::string contentHash(std::string_view bytes) { return toLowerHex(sha256(bytes).substr(0, 16)); }

std::string packBzip2(std::string_view bytes) {
  std::string packed(bytes.size() + bytes.size() / 100 + 600, '\0');  // upper bound given by bzip2
  // Holds the room available before the call and the packed length after it.
  unsigned size = unsigned(packed.size());
  constexpr int blockSize = 9, quiet = 0, defaultEffort = 0;
  if (BZ2_bzBuffToBuffCompress(packed.data(), &size, const_cast<char*>(bytes.data()), unsigned(bytes.size()), blockSize,
                               quiet, defaultEffort) != BZ_OK)
    throw std::runtime_error("out of memory for packing");
  packed.resize(size);
  return packed;
}

std::optional<std::string> unpackBzip2(std::string_view packed, std::size_t limit) {
  // The zeroed fields make the library use its own allocator.
  bz_stream stream{};
  if (BZ2_bzDecompressInit(&stream, 0, 0) != BZ_OK) throw std::runtime_error("out of memory for unpacking");
  auto bytes = unpack(stream, packed, limit, [](bz_stream& s) {
    const int result = BZ2_bzDecompress(&s);
    return result == BZ_OK ? Step::More : result == BZ_STREAM_END ? Step::End : Step::Damaged;
  });
  BZ2_bzDecompressEnd(&stream);
  return bytes;
}

std::string packZlib(std::string_view bytes) {
  uLongf size = ::compressBound(bytes.size());
  std::string packed(size, '\0');
  if (::compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
                 bytes.size()) != Z_OK)
    throw std::runtime_error("out of memory for packing");
  packed.resize(size);
  return packed;
}

std::optional<std::string> unpackZlib(std::string_view packed, std::size_t limit) {
  z_stream stream{};
  constexpr int eitherHeader = 32;
  // Adding 32 to the window size makes inflate detect from the header whether the data is zlib's
  // or gzip's.
  if (::inflateInit2(&stream, MAX_WBITS + eitherHeader) != Z_OK)
    throw std::runtime_error("out of memory for unpacking");
  auto bytes = unpack(stream, packed, limit, [](z_stream& s) {
    const int result = ::inflate(&s, Z_NO_FLUSH);
    // Z_BUF_ERROR only says that no progress was possible. As More with an empty block, it makes
    // `unpack` report data that is cut short.
    return result == Z_OK || result == Z_BUF_ERROR ? Step::More : result == Z_STREAM_END ? Step::End : Step::Damaged;
  });
  ::inflateEnd(&stream);
  return bytes;
}

}  // namespace engine
