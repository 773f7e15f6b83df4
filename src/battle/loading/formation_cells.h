// Where the heroes of a formation stand: a cell for each slot, in a grid with five in a row, counted from the rear.
#pragma once

#include <string_view>
#include <vector>

std::vector<int> formationCells(std::string_view json);  // throws if the text is no formation file
