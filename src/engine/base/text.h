// What many need to do with names, paths and keys. Case means that of the letters A to Z alone.
#pragma once

#include <string>
#include <string_view>

namespace engine {

std::string lowerCase(std::string_view text);
bool sameIgnoringCase(std::string_view a, std::string_view b);
std::string_view trimmed(std::string_view text);  // without blanks at its ends
std::string lastPart(std::string_view path);      // behind the last "/"
int hexDigit(char c);                             // -1 for anything else

}  // namespace engine
