// The numbers that texts name, so that each stands once: "Founding a clan takes {clanPrice:n0} gold." In braces there
// may be a form of engine/base/format.h, or "word", and its noun goes by it: "{nearHours:word} {nearHours:hour|hours}".
// Of more words each has its number, as in "{1:January|February|March}"; the last one stands for all beyond.
// Those of rules/ are listed in text_numbers.cpp; who owns another one names it:
//
//   namespace { const TextNumber bonus("focusOnARace", focusOnARace); }
//
// The tests find digits outside braces. What is part of the words, and decided by nobody, stands as {=1}.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

class TextNumber {
 public:
  using Ask = int (*)();
  TextNumber(std::string_view name, int value);
  TextNumber(std::string_view name, Ask ask);  // of a table; asked whenever such a text is

  static bool isKnown(std::string_view name);
};

// What isn't known stays as it is: "{0}" waits for `format`.
std::string withNumbers(std::string_view text, int language);
// The same with those of a table's row for {0}, {1} and so on.
std::string withRowNumbers(std::string_view text, std::initializer_list<int> ofTheRow);
