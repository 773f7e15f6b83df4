/*
 * Checks reading, writing and listing of files, and the lock on a folder, inside temporary
 * folders. Failures are staged with real obstacles, such as a folder or a link in the way.
 */
#include "engine/base/files.h"

#include <gtest/gtest.h>

#include "engine/base/folder_lock.h"
#include "temporary_folder.h"

using namespace engine;

namespace {

struct Files : testing::Test {
  const TemporaryFolder temporary;
  // Refers into the member above, which therefore has to be declared first.
  const Path& folder = temporary.path;
};

}  // namespace

TEST_F(Files, MissingFileDiffersFromEmptyOne) {
  EXPECT_EQ(readFile(folder / "none"), std::nullopt);
  writeFile(folder / "empty", "");
  EXPECT_EQ(readFile(folder / "empty"), "");
  EXPECT_THROW(readFile(folder), std::filesystem::filesystem_error);
}

TEST_F(Files, ReadsTheFirstLine) {
  const Path path = folder / "lines";
  EXPECT_EQ(readFirstLine(path), std::nullopt);
  // An empty file has no first line, while a lone line end makes an empty one. A carriage return
  // before the line end and a UTF-8 byte order mark are dropped.
  const std::pair<const char*, std::optional<std::string>> cases[] = {
      {"", std::nullopt},     {"\n", ""},         {"abc", "abc"},
      {"abc\nmore\n", "abc"}, {"abc\r\n", "abc"}, {"\xEF\xBB\xBF{}\n", "{}"},
  };
  for (const auto& [content, line] : cases) {
    writeFile(path, content);
    EXPECT_EQ(readFirstLine(path), line) << content;
  }
}

TEST_F(Files, WriteIsAtomic) {
  const Path path = folder / "deeper/settings";
  writeFile(path, std::string(200'000, 'x'));
  // Shorter than the first content, so anything left of that would show; the zero byte must not
  // end the text.
  writeFile(path, std::string("a\0b", 3));
  EXPECT_EQ(readFile(path), std::string("a\0b", 3));
  EXPECT_EQ(listFiles(path.parent_path(), "*"), std::vector<std::string>{"settings"});  // nothing left beside it

  // The new content can't be written: the old one stays.
  std::filesystem::create_directory(folder / "deeper/settings.new");
  EXPECT_THROW(writeFile(path, "lost"), std::filesystem::filesystem_error);
  EXPECT_EQ(readFile(path), std::string("a\0b", 3));
  std::filesystem::remove(folder / "deeper/settings.new");
  // On Linux, /dev/full can be opened but fails on writing like a full disk, so this failure comes
  // later than the one with the folder.
  std::filesystem::create_symlink("/dev/full", folder / "deeper/settings.new");
  EXPECT_THROW(writeFile(path, "lost"), std::filesystem::filesystem_error);
  EXPECT_EQ(readFile(path), std::string("a\0b", 3));
  EXPECT_FALSE(std::filesystem::is_symlink(folder / "deeper/settings.new")) << "a part of it would take up room";
}

TEST_F(Files, ListsByPattern) {
  for (const char* name : {"2-1.json", "1-1.json", "league.json", "1-1.anim"}) writeFile(folder / name, "");
  // Fits the pattern, but folders aren't listed.
  std::filesystem::create_directory(folder / "3-1.json");
  EXPECT_EQ(listFiles(folder, "*-*.json"), (std::vector<std::string>{"1-1.json", "2-1.json"}));
  EXPECT_TRUE(listFiles(folder / "missing", "*").empty());
}

TEST(FolderLock, IsExclusive) {
  const TemporaryFolder place;
  std::optional<engine::FolderLock> first(place.path / "data");
  EXPECT_THROW(engine::FolderLock(place.path / "data"), std::runtime_error);
  // The lock lasts as long as its object, so the next one succeeds.
  first.reset();
  EXPECT_NO_THROW(engine::FolderLock(place.path / "data"));
  engine::writeFile(place.path / "file", "");
  EXPECT_THROW(engine::FolderLock(place.path / "file/data"), std::runtime_error) << "it can't be written";
}
