// Checks the text keys and ids that code and content refer to. The texts themselves are checked by content_test.cpp.
#include <algorithm>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "core/tables/lang.h"
#include "core/tables/missing_text.h"
#include "engine/base/text.h"
#include "game_test.h"

using namespace engine;

namespace {

using ContentKeysTest = GameTest;

// Walks all subfolders too. Extensions are compared exactly, with their dot and case. The order of
// the result is unspecified, so callers must not rely on it.
std::vector<Path> filesBelow(const Path& folder, const std::set<Path>& extensions) {
  std::vector<Path> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (extensions.contains(entry.path().extension())) files.push_back(entry.path());
  return files;
}

// Returns the keys directly behind each `mark` in the text: what the groups of `pattern` match there.
std::vector<std::string> keysBehind(const std::string& text, std::string_view mark, const std::regex& pattern) {
  std::vector<std::string> keys;
  // Goes on one character behind the last find, so a mark inside the arguments of another one is
  // found as well.
  for (std::size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + 1)) {
    std::cmatch found;
    // match_continuous ties the pattern to the place right behind the mark. Without it, a call
    // whose key is no plain literal would be credited with a key from further down the file.
    if (!std::regex_search(&text[at + mark.size()], found, pattern, std::regex_constants::match_continuous)) continue;
    // Group 0 is the whole match. A group stays unmatched where an optional part of the pattern is
    // absent.
    for (std::size_t group = 1; group < found.size(); ++group)
      if (found[group].matched) keys.push_back(found[group]);
  }
  return keys;
}

// Expects a text for each key found in the files. Returns the number of keys.
int expectTexts(const std::vector<Path>& files, std::string_view mark, const std::regex& pattern) {
  // Has to live until the loops are done. The expectation below reports a missing text together
  // with the file that needs it.
  const TextsMayBeMissing toldWithTheirFile;
  int count = 0;
  for (const Path& file : files)
    for (const std::string& key : keysBehind(readText(file).value(), mark, pattern)) {
      EXPECT_NE(Lang::MSG(key), "") << file.filename() << " needs the text " << key;
      ++count;
    }
  return count;
}

using Words = std::set<std::string, std::less<>>;

void addWords(Words& words, std::string_view text) {
  // The cast is needed because isalnum is undefined for negative values, which the bytes of
  // non-ASCII text can have.
  const auto isInWord = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
  for (auto begin = text.begin(); begin != text.end();) {
    begin = std::find_if(begin, text.end(), isInWord);
    const auto end = std::find_if_not(begin, text.end(), isInWord);
    if (begin != end) words.emplace(begin, end);
    begin = end;
  }
}

// Whether a key occurs in `words`, or is composed of words and numbers, like "ENVIRONMENT", 3 and "_DESC".
bool isMadeOf(const Words& words, std::string_view key) {
  if (words.contains(key)) return true;
  // isReached[n] tells whether the first n characters can be split into allowed pieces. Pieces
  // only lead forward, so an entry is final by the time `begin` gets to it.
  std::vector<bool> isReached(key.size() + 1);
  isReached[0] = true;
  for (std::size_t begin = 0; begin < key.size(); ++begin)
    for (std::size_t end = begin + 1; isReached[begin] && end <= key.size(); ++end) {
      const std::string_view piece = key.substr(begin, end - begin);
      // One leading underscore is skipped, so "_12" counts as a number too.
      const bool isNumber = piece.substr(piece[0] == '_').find_first_not_of("0123456789") == piece.npos;
      // A key can't begin with a number. Short words are refused because they would make nearly
      // any key pass: the first piece needs 3 characters, later ones 4 with their underscore.
      // "ENVIRONMENT3_DESC" reaches 11, then 12 by the number, then 17 by "_DESC".
      if (isNumber ? begin > 0 : piece.size() >= (begin == 0 ? 3 : 4) && words.contains(piece)) isReached[end] = true;
    }
  return isReached[key.size()];
}

}  // namespace

TEST_F(ContentKeysTest, ReferencedTextsExist) {
  Lang::Instance()->init();
  // Takes one literal key, or both keys of a condition like `isNew ? "A" : "B"`. A literal
  // followed by + is only part of a key and doesn't match.
  const std::regex oneKeyOrTwo(R"re(\s*(?:[^";?]*\?\s*"(\w+)"\s*:\s*)?"(\w+)"\s*[,)])re");
  // The count must be positive, or a pattern that no longer fits the code would pass unnoticed.
  EXPECT_GT(expectTexts(filesBelow(folders().content / "../src", {".cpp"}), "Lang::MSG(", oneKeyOrTwo), 0);
  const std::regex keyField(R"re(\s*:\s*\{[^}]*"key"\s*:\s*"([^"]+)")re");
  EXPECT_GT(expectTexts(filesBelow(folders().content, {".template", ".scene"}), "\"TextManager\"", keyField), 0);
}

// Keys of a table's texts begin with the name of the table and end with the row's id.
TEST_F(ContentKeysTest, TextsAreAllUsed) {
  Words words;
  std::map<std::string, Words, std::less<>> tables;
  std::vector<Path> texts;
  for (const Path& file : filesBelow(folders().content / "../src", {".h", ".cpp"})) addWords(words, *readText(file));
  for (const Path& file : filesBelow(folders().content, {".template", ".scene", ".json"}))
    addWords(words, *readText(file));
  // Tables of texts are kept out of the words; otherwise each key would count as used merely
  // because it is defined.
  for (const Path& file : filesBelow(folders().content, {".csv"}))
    if (file.stem().string().starts_with("desc"))
      texts.push_back(file);
    else
      addWords(tables[file.stem()], *readText(file));
  const auto isOfATable = [&](std::string_view key) {
    // The digits at the end. If there are none, the id is empty, and no table contains an empty
    // word.
    const std::string_view id = key.substr(key.find_last_not_of("0123456789") + 1);
    return std::ranges::any_of(
        tables, [&](const auto& table) { return key.starts_with(table.first + '_') && table.second.contains(id); });
  };
  EXPECT_EQ(texts.size(), 3u);
  for (const Path& file : texts) {
    std::istringstream lines(*readText(file));
    for (std::string line; std::getline(lines, line) && !line.empty();) {
      // The key stands between the first two quotes: in `"OK",...` the second one is at 3, which
      // leaves 2 characters.
      const std::string key = line.substr(1, line.find('"', 1) - 1);
      EXPECT_TRUE(isOfATable(key) || isMadeOf(words, key))
          << file.filename() << " has a text that nobody uses: " << key;
    }
  }
}

TEST_F(ContentKeysTest, TableIdsAreUnique) {
  for (const Path& table : filesBelow(folders().content, {".csv"})) {
    std::set<std::string> ids;
    std::istringstream lines(readText(table).value());
    for (std::string line; std::getline(lines, line);) {
      // Ids are compared as text, and a line without a comma counts as a whole.
      const std::string id = line.substr(0, line.find(','));
      EXPECT_TRUE(ids.insert(id).second) << table.filename() << " has " << id << " twice";
    }
  }
}

// Templates are found by their file name, ignoring case.
TEST_F(ContentKeysTest, TemplateNamesAreUnique) {
  std::set<std::string> names;
  for (const Path& file : filesBelow(folders().content, {".template"}))
    EXPECT_TRUE(names.insert(lowerCase(file.stem().string())).second) << file;
}
