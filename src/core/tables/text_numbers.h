// Fills numbers into texts. Texts refer to a number by name, so that its value is defined only once: "Founding a clan
// takes {clanPrice:n0} gold." The colon is followed by a format of engine/base/format.h, by "word" for the number in
// words, or by words to choose from: "{nearHours:word} {nearHours:hour|hours}", "{1:January|February|March}". The first
// one is used for 1, the second for 2, and the last for all other numbers.
// The numbers of rules/ are listed in text_numbers.cpp; others are registered where they are defined:
//
//   namespace { const TextNumber bonus("focusOnARace", focusOnARace); }
//
// Tests reject digits outside of braces. Digits that belong to the wording, and to no rule, are written as {=1}.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

class TextNumber {
 public:
  using Ask = int (*)();
  TextNumber(std::string_view name, int value);
  // For numbers that come from a table: `ask` is called whenever a text needs the number.
  TextNumber(std::string_view name, Ask ask);

  static bool isKnown(std::string_view name);
};

// Replaces the numbers in braces. Unknown names stay unchanged: "{0}" is for `format`.
std::string withNumbers(std::string_view text, int language);
// Also replaces {0}, {1} and so on by these values, e.g. those of a table's row.
std::string withRowNumbers(std::string_view text, std::initializer_list<int> ofTheRow);
