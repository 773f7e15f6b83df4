#include "core/id_list.h"

#include <algorithm>

#include "engine/base/number.h"

namespace {

std::vector<std::optional<int>> numbersIn(std::string_view text) {
  std::vector<std::optional<int>> numbers;
  for (std::size_t begin = 0; !text.empty() && begin <= text.size();) {
    const std::size_t end = std::min(text.find(',', begin), text.size());
    numbers.push_back(engine::parseInt(text.substr(begin, end - begin)));
    begin = end + 1;
  }
  return numbers;
}

}  // namespace

std::string joinIds(const std::vector<int>& ids) {
  std::string text;
  for (const int id : ids) text += (text.empty() ? "" : ",") + std::to_string(id);
  return text;
}

std::optional<std::vector<int>> splitIds(std::string_view text) {
  std::vector<int> ids;
  for (const std::optional<int> id : numbersIn(text)) {
    if (!id) return std::nullopt;
    ids.push_back(*id);
  }
  return ids;
}

std::vector<int> splitPlaces(std::string_view text) {
  std::vector<int> ids;
  for (const std::optional<int> id : numbersIn(text)) ids.push_back(id.value_or(0));
  return ids;
}
