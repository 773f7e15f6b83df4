#include "core/base/compress_util.h"

#include "engine/base/bytes.h"

using namespace engine;

std::string CompressUtil::Compression(std::string_view str) { return toBase64(packBzip2(str)); }

std::optional<std::string> CompressUtil::Decompression(std::string_view compressedStr) {
  const std::optional<std::string> packed = fromBase64(compressedStr);
  std::optional<std::string> text = packed ? unpackBzip2(*packed) : std::nullopt;
  if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
  return text;
}
