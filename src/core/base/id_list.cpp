/*
 * Converts between numbers and comma-separated text. Both parsers use `numbersIn`, which keeps a
 * bad part as nullopt at its position, and differ in what they make of it.
 */
#include "core/base/id_list.h"

#include "engine/base/number.h"
#include "engine/base/split.h"

namespace {

std::vector<std::optional<int>> numbersIn(std::string_view text) {
  std::vector<std::optional<int>> numbers;
  // An empty text means no numbers, not one bad part.
  if (text.empty()) return numbers;
  for (const std::string_view part : engine::split(text, ',')) numbers.push_back(engine::parseInt(part));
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
  // Later places keep their positions: "4,x,2" gives 4, 0, 2, whereas `splitIds` rejects the whole
  // text.
  for (const std::optional<int> id : numbersIn(text)) ids.push_back(id.value_or(0));
  return ids;
}
