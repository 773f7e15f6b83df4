// Long texts on their way to the server and back: battle logs, the login reply.
#pragma once

#include <optional>
#include <string>
#include <string_view>

class CompressUtil {
 public:
  static std::string Compression(std::string_view str);
  // None for a damaged text.
  static std::optional<std::string> Decompression(std::string_view compressedStr);
  static std::string CompressionGzip(std::string_view str);
  static std::optional<std::string> DecompressionGzip(std::string_view compressedStr);
};
