// Builds lines of the table "unit" from the few cells that a test needs; all other cells are 0.
#pragma once

#include <map>
#include <string>
#include <vector>

using UnitCells = std::map<int, std::string>;  // by column

inline std::string unitLine(const UnitCells& cells) {
  std::vector<std::string> line(157, "0");
  for (const auto& [column, cell] : cells) line.at(std::size_t(column)) = cell;
  std::string text;
  for (const std::string& cell : line) text += (text.empty() ? "" : ",") + cell;
  return text + "\n";
}
