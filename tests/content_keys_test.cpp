// The keys and ids that code and content spell out. That each text has four languages and stands once: content_test.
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

std::vector<Path> filesBelow(const Path& folder, const std::set<Path>& extensions) {
  std::vector<Path> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (extensions.contains(entry.path().extension())) files.push_back(entry.path());
  return files;
}

// The keys with which the text behind each `mark` begins: the groups of the pattern.
std::vector<std::string> keysBehind(const std::string& text, std::string_view mark, const std::regex& pattern) {
  std::vector<std::string> keys;
  for (std::size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + 1)) {
    std::cmatch found;
    if (!std::regex_search(&text[at + mark.size()], found, pattern, std::regex_constants::match_continuous)) continue;
    for (std::size_t group = 1; group < found.size(); ++group)
      if (found[group].matched) keys.push_back(found[group]);
  }
  return keys;
}

// Returns how many it has found.
int expectTexts(const std::vector<Path>& files, std::string_view mark, const std::regex& pattern) {
  const TextsMayBeMissing toldWithTheirFile;
  int count = 0;
  for (const Path& file : files)
    for (const std::string& key : keysBehind(readText(file).value(), mark, pattern)) {
      EXPECT_NE(Lang::MSG(key), "") << file.filename() << " needs the text " << key;
      ++count;
    }
  return count;
}

}  // namespace

TEST_F(ContentKeysTest, EveryKeyThatCodeOrATemplateNamesHasItsText) {
  Lang::Instance()->init();
  const std::regex oneKeyOrTwo(R"re(\s*(?:[^";?]*\?\s*"(\w+)"\s*:\s*)?"(\w+)"\s*[,)])re");
  EXPECT_GT(expectTexts(filesBelow(folders().content / "../src", {".cpp"}), "Lang::MSG(", oneKeyOrTwo), 0);
  const std::regex keyField(R"re(\s*:\s*\{[^}]*"key"\s*:\s*"([^"]+)")re");
  EXPECT_GT(expectTexts(filesBelow(folders().content, {".template", ".scene"}), "\"TextManager\"", keyField), 0);
}

TEST_F(ContentKeysTest, NoTableHasAnIdTwice) {
  for (const Path& table : filesBelow(folders().content, {".csv"})) {
    std::set<std::string> ids;
    std::istringstream lines(readText(table).value());
    for (std::string line; std::getline(lines, line);) {
      const std::string id = line.substr(0, line.find(','));
      EXPECT_TRUE(ids.insert(id).second) << table.filename() << " has " << id << " twice";
    }
  }
}

// Templates are found by their bare names, in any case.
TEST_F(ContentKeysTest, NoTwoTemplatesShareAName) {
  std::set<std::string> names;
  for (const Path& file : filesBelow(folders().content, {".template"}))
    EXPECT_TRUE(names.insert(lowerCase(file.stem().string())).second) << file;
}
