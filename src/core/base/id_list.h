// Numbers with a comma between, as forms and replies carry them: "4,0,2".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

std::string joinIds(const std::vector<int>& ids);
// None when a part is no number; an empty text is an empty list.
std::optional<std::vector<int>> splitIds(std::string_view text);
// The places of a line-up: a part that is no number is an empty one, 0.
std::vector<int> splitPlaces(std::string_view text);
