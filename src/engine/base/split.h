// Splits a text at a separator. Empty pieces are kept, so there is always one more than there are separators.
#pragma once

#include <string_view>
#include <vector>

namespace engine {

// Use std::string for `Piece` if the pieces must outlive the text.
template <class Piece = std::string_view>
std::vector<Piece> split(std::string_view text, char separator) {
  std::vector<Piece> pieces;
  for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.emplace_back(text.substr(0, end));
  pieces.emplace_back(text);
  return pieces;
}

}  // namespace engine
