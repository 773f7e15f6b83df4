// The content as it is shipped: what no other test would notice.
#include <map>
#include <set>
#include <sstream>

#include "core/script_manager.h"
#include "core/ui_data_manager.h"
#include "engine/base/files.h"
#include "game_test.h"

using namespace engine;

namespace {

using ContentTest = GameTest;

// The five fields of a line: "KEY","Korean","English","Spanish","Chinese".
std::vector<std::string> fieldsOf(const std::string& line) {
  std::vector<std::string> fields(1);
  if (line.size() < 2 || line.front() != '"' || line.back() != '"') return fields;
  for (std::size_t i = 1; i + 1 < line.size(); ++i) {
    if (line.compare(i, 3, "\",\"") == 0) {
      fields.emplace_back();
      i += 2;
    } else {
      fields.back() += line[i];
    }
  }
  return fields;
}

// Which values a text takes in: "0" and "1" for "{0} x {1:00}".
std::multiset<char> places(const std::string& text) {
  std::multiset<char> found;
  for (std::size_t i = 0; i + 1 < text.size(); ++i)
    if (text[i] == '{') found.insert(text[i + 1]);
  return found;
}

}  // namespace

TEST_F(ContentTest, EveryTextIsThereOnceInAllLanguages) {
  const Path shipped = folders().shipped, texts = folders().content / "packages/texts";
  std::set<std::string> screens, tables;
  for (const auto& [file, keys] :
       {std::pair(shipped / "desc_patch.csv", &screens), std::pair(texts / "desc_ui.csv", &screens),
        std::pair(texts / "desc.csv", &tables)}) {
    std::istringstream lines(readText(file).value());
    for (std::string line; std::getline(lines, line);) {
      const std::vector<std::string> fields = fieldsOf(line);
      ASSERT_EQ(fields.size(), 5u) << file << ": " << line;
      EXPECT_TRUE(keys->insert(fields[0]).second) << fields[0] << " is there twice";
      if (fields[0].starts_with("TAG")) continue;  // for Korean only
      for (const std::string& text : fields) EXPECT_NE(text, "") << line;
      for (int language = 2; language < 5; ++language)
        EXPECT_EQ(places(fields[std::size_t(language)]), places(fields[1])) << line;
    }
  }
}

// Packages find their assets by name alone, and all kinds but templates share one list.
TEST_F(ContentTest, NoTwoFilesOfThePackagesHaveTheSameName) {
  std::map<std::string, std::string> files;
  for (const std::string& path : folderSource((folders().content / "packages").string())->names()) {
    const std::string file = path.substr(path.rfind('/') + 1), name = file.substr(0, file.rfind('.'));
    if (file == "package.json") continue;
    const std::string kind = file.ends_with(".template") ? "template " : file.ends_with(".scene") ? "scene " : "";
    const auto [other, first] = files.emplace(kind + name, path);
    EXPECT_TRUE(first) << path << " and " << other->second;
  }
}

TEST_F(ContentTest, AllTablesLoadAndKeepTheirRanges) {
  ScriptManager::isFiling = true;
  const std::string header = ScriptManager::errorLog;
  UIDataManager::Instance()->Init();
  ScriptManager::isFiling = false;
  EXPECT_EQ(std::exchange(ScriptManager::errorLog, header), header);
  EXPECT_EQ(log.all(), "");
}
