// Helpers for names, paths and keys. Upper and lower case are only known for the letters A to Z.
#pragma once

#include <string>
#include <string_view>

namespace engine {

std::string lowerCase(std::string_view text);
bool sameIgnoringCase(std::string_view a, std::string_view b);
std::string_view trimmed(std::string_view text);  // without white space at its ends
std::string lastPart(std::string_view path);      // the part after the last "/"
int hexDigit(char c);                             // the digit's value, or -1

}  // namespace engine
