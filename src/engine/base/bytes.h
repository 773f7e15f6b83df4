// Bytes as text, checksums and compression. Bytes travel in a std::string, just like texts do.
// What comes from outside can be damaged: reading it gives none then.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Two digits a byte.
std::string toHex(std::string_view bytes);
std::string toLowerHex(std::string_view bytes);
std::optional<std::string> fromHex(std::string_view text);

// The standard alphabet, padded, without line breaks.
std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);

// The checksum of zlib and PNG.
std::uint32_t crc32(std::string_view bytes);
std::string sha1(std::string_view bytes);    // 20 bytes
std::string sha256(std::string_view bytes);  // 32 bytes
// 128 random bits that nobody can guess, as hex.
std::string newSecret();
// Names a content package: 128 bits as 32 lower-case hex digits.
std::string contentHash(std::string_view bytes);

// A few packed bytes can fill the memory, so whoever unpacks them says how much there may be.
std::string packBzip2(std::string_view bytes);
std::optional<std::string> unpackBzip2(std::string_view packed, std::size_t limit);
std::string packZlib(std::string_view bytes);
// Reads both kinds of header, zlib's and gzip's.
std::optional<std::string> unpackZlib(std::string_view packed, std::size_t limit);

}  // namespace engine
