// Compresses long texts that are sent to or by the server, as Base64: battle logs, the login reply.
#pragma once

#include <optional>
#include <string>
#include <string_view>

class CompressUtil {
 public:
  static std::string Compression(std::string_view str);
  // nullopt if the text is damaged.
  static std::optional<std::string> Decompression(std::string_view compressedStr);
  static std::string CompressionGzip(std::string_view str);
  static std::optional<std::string> DecompressionGzip(std::string_view compressedStr);
};
