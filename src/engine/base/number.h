// Reads numbers from text, the same way on every device. The whole text must be one number; spaces around it are
// allowed, "," and exponents are not. Returns nullopt for anything else, and if the type can't hold the number.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

std::optional<int> parseInt(std::string_view text);
std::optional<std::int64_t> parseLong(std::string_view text);
std::optional<float> parseFloat(std::string_view text);
std::optional<double> parseDouble(std::string_view text);

}  // namespace engine
