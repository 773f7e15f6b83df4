#include "core/id_list.h"

#include <algorithm>

#include "engine/base/number.h"

std::string joinIds(const std::vector<int>& ids) {
  std::string text;
  for (const int id : ids) text += (text.empty() ? "" : ",") + std::to_string(id);
  return text;
}

std::optional<std::vector<int>> splitIds(std::string_view text) {
  std::vector<int> ids;
  for (std::size_t begin = 0; !text.empty() && begin <= text.size();) {
    const std::size_t end = std::min(text.find(',', begin), text.size());
    const std::optional<int> id = engine::parseInt(text.substr(begin, end - begin));
    if (!id) return std::nullopt;
    ids.push_back(*id);
    begin = end + 1;
  }
  return ids;
}
