// Makes a text that another player has written safe for any label.
#pragma once

#include <string>
#include <string_view>

// Tags such as "<color>" become visible characters, also within a text that has tags of ours. Keeps line feeds for up
// to `lines` lines; other line feeds and control characters become spaces.
std::string plainText(std::string_view written, int lines = 1);
