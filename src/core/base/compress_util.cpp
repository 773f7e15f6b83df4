/*
 * Compresses a text with bzip2 or gzip and writes it as Base64. Both decompressions go through
 * textOf, where a failure in Base64 or in unpacking gives nullopt.
 */
#include "core/base/compress_util.h"

#include "engine/base/budget.h"
#include "engine/base/bytes.h"

using namespace engine;

namespace {

std::optional<std::string> textOf(std::string_view base64, decltype(unpackZlib) unpack) {
  const std::optional<std::string> packed = fromBase64(base64);
  std::optional<std::string> text = packed ? unpack(*packed, budget::reply) : std::nullopt;
  // Drops a UTF-8 byte order mark, so callers get only the text.
  if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
  return text;
}

// Both formats wrap the same deflate stream: zlib in 2 bytes before and 4 after it, gzip in a header, the checksum and
// the length.
std::string packGzip(std::string_view bytes) {
  const std::string zlib = packZlib(bytes);
  // The explicit length keeps the zero bytes of the header. Of 20 bytes of zlib, the 14 from the
  // third on are taken.
  std::string packed = std::string("\x1F\x8B\x08\0\0\0\0\0\0\xFF", 10) + zlib.substr(2, zlib.size() - 6);
  // Low byte first: a length of 300 is written as 2C 01 00 00.
  for (const std::uint32_t number : {std::uint32_t(crc32(bytes)), std::uint32_t(bytes.size())})
    for (int shift = 0; shift < 32; shift += 8) packed += char(number >> shift);
  return packed;
}

}  // namespace

std::string CompressUtil::Compression(std::string_view str) { return toBase64(packBzip2(str)); }
std::optional<std::string> CompressUtil::Decompression(std::string_view compressedStr) {
  return textOf(compressedStr, unpackBzip2);
}

std::string CompressUtil::CompressionGzip(std::string_view str) { return toBase64(packGzip(str)); }
std::optional<std::string> CompressUtil::DecompressionGzip(std::string_view compressedStr) {
  return textOf(compressedStr, unpackZlib);
}
