// Lists of numbers as comma-separated text, for forms and replies: "4,0,2".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

std::string joinIds(const std::vector<int>& ids);
// nullopt if a part isn't a number; an empty text is an empty list.
std::optional<std::vector<int>> splitIds(std::string_view text);
// The places of a line-up. A part that isn't a number becomes 0, an empty place.
std::vector<int> splitPlaces(std::string_view text);
