// Words and parts of sentences put together by code, with the marks between them that the player's language uses.
#pragma once

#include <string>

// "Maren, Quill": appends another name to those before it.
void addName(std::string& names, const std::string& name);
// "One enemy, +870 damage": the same for parts of a sentence.
void addPhrase(std::string& text, const std::string& phrase);
// "Stun resistance"; Chinese has no blank there.
std::string twoWords(const std::string& first, const std::string& second);
