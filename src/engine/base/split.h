// The pieces of a text between its separators, empty ones too: always one more than there are separators.
#pragma once

#include <string_view>
#include <vector>

namespace engine {

// `Piece` is std::string where they must outlive the text.
template <class Piece = std::string_view>
std::vector<Piece> split(std::string_view text, char separator) {
  std::vector<Piece> pieces;
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.emplace_back(text.substr(0, end));
  pieces.emplace_back(text);
  return pieces;
}

}  // namespace engine
