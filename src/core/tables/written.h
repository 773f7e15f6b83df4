// Formats numbers, times and lists as the player's language writes them. Most patterns are texts in the language
// tables. Use engine/base/format.h for texts that programs read (files, requests, logs), which are the same in every
// language.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/format.h"

// Returns "4,846", in Spanish "4.846". `form` is a format of engine/base/format.h.
std::string written(const engine::FormatArgument& number, std::string_view form = "n0");
// Replaces the separators of a formatted number ("1,234.5") by those of `language`; by default the player's.
std::string withLocalSeparators(std::string number, std::optional<int> language = std::nullopt);

std::string dayAndTime(engine::Date date);    // "10 June 2026, 12:01"
std::string timeSince(std::int64_t seconds);  // "3 d ago"

// Appends a name to a list of names: "Maren, Quill".
void addName(std::string& names, const std::string& name);
// Appends a part to a sentence: "One enemy, +870 damage".
void addPhrase(std::string& text, const std::string& phrase);
// Joins two words or sentences: "Stun resistance". Chinese has no space between them.
std::string twoWords(const std::string& first, const std::string& second);
// Joins a mode and a part of it: "Defence · Round 10".
std::string titleWithPart(const std::string& title, const std::string& part);
