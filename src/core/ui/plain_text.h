// What another player wrote, made fit for any label.
#pragma once

#include <string>
#include <string_view>

// Its marks stand as letters, also inside a marked text of ours. Line feeds beyond that many lines, and all other
// control characters, become spaces.
std::string plainText(std::string_view written, int lines = 1);
