// How the player's language writes what code puts into texts: numbers, times, and words that stand together. Most of it
// is a pattern in the tables of texts. What programs read (files, requests, logs) is written by engine/base/format.h,
// which is the same in every language.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/format.h"

// "4,846", in Spanish "4.846"; the forms are those of engine/base/format.h.
std::string written(const engine::FormatArgument& number, std::string_view form = "n0");
// The same of digits that are written already, as in "1,234.5". Without a language it is the player's.
std::string withOwnMarks(std::string number, std::optional<int> language = std::nullopt);

std::string dayAndTime(engine::Date date);    // "10 June 2026, 12:01"
std::string dayOfTheYear(engine::Date date);  // "10 June"
std::string timeSince(std::int64_t seconds);  // "3 d ago"

// "Maren, Quill": appends another name to those before it.
void addName(std::string& names, const std::string& name);
// "One enemy, +870 damage": the same for parts of a sentence.
void addPhrase(std::string& text, const std::string& phrase);
// "Stun resistance", or two sentences; Chinese has no blank there.
std::string twoWords(const std::string& first, const std::string& second);
// "Defence · Round 10": a mode, and what of it.
std::string titleWithPart(const std::string& title, const std::string& part);
// "Footnote: Hello!"
std::string saidBy(const std::string& who, const std::string& what);
