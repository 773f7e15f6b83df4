#include "core/tables/word_joins.h"

#include "core/tables/lang.h"
#include "engine/base/format.h"

namespace {

void append(std::string& text, const std::string& part, const char* mark) {
  if (!text.empty()) text += Lang::MSG(mark);
  text += part;
}

}  // namespace

void addName(std::string& names, const std::string& name) { append(names, name, "NAMES_BETWEEN"); }
void addPhrase(std::string& text, const std::string& phrase) { append(text, phrase, "PHRASES_BETWEEN"); }

std::string twoWords(const std::string& first, const std::string& second) {
  return engine::format(Lang::MSG("TWO_WORDS"), first, second);
}
