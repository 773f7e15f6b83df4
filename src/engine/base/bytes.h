// Bytes as text, checksums and compression. Bytes are kept in a std::string, just like texts. The functions that read
// untrusted data return nullopt if it is damaged.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Two hex digits for each byte.
std::string toHex(std::string_view bytes);
std::string toLowerHex(std::string_view bytes);
std::optional<std::string> fromHex(std::string_view text);

// Base64 with the standard alphabet, padded, without line breaks.
std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);

// The checksum that ZIP and PNG files use.
std::uint32_t crc32(std::string_view bytes);
std::string sha1(std::string_view bytes);    // 20 bytes
std::string sha256(std::string_view bytes);  // 32 bytes
// 128 bits from the secure random generator, as hex.
std::string newSecret();
// Identifies content, such as a package: the first 128 bits of its SHA-256, as 32 lower-case hex digits.
std::string contentHash(std::string_view bytes);

// A few packed bytes can unpack to gigabytes, so unpacking has a limit in bytes.
std::string packBzip2(std::string_view bytes);
std::optional<std::string> unpackBzip2(std::string_view packed, std::size_t limit);
std::string packZlib(std::string_view bytes);
// Reads both kinds of header, zlib's and gzip's.
std::optional<std::string> unpackZlib(std::string_view packed, std::size_t limit);

}  // namespace engine
