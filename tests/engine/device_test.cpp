/*
 * Checks the id and language that a desktop device reports, and which addresses a device agrees to
 * open. The desktop tests work in a data folder of their own and change environment variables, so
 * the fixture puts the folder and LANG back afterwards. The address test uses a small device that
 * records what reaches it instead of opening it.
 */
#include "engine/device/device.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <utility>

#include "engine/base/log.h"
#include "temporary_folder.h"

using namespace engine;

namespace {

struct Desktops : testing::Test {
  const TemporaryFolder temporary;
  // Swaps in the temporary folder while the fixture is being built, so that folder must be
  // declared first.
  const Path before = std::exchange(folders().data, temporary.path);
  const std::string language = std::getenv("LANG") ? std::getenv("LANG") : "";

  void SetUp() override { unsetenv("LANGUAGE"); }
  void TearDown() override {
    folders().data = before;
    setenv("LANG", language.c_str(), 1);
  }
};

struct Browser : Device {
  std::vector<std::string> opened;
  bool open(const std::string& address) override { return opened.push_back(address), true; }
};

}  // namespace

TEST_F(Desktops, IdIsKept) {
  const std::string id = makeDesktop()->facts.id;
  EXPECT_EQ(id.size(), 32u);
  EXPECT_EQ(makeDesktop()->facts.id, id);
  deleteFile(folders().data / "device-id");
  EXPECT_NE(makeDesktop()->facts.id, id);

  deleteFile(folders().data / "device-id");
  // Makes a folder at the path where writeFile puts new content first, so the id can't be saved.
  writeFile(folders().data / "device-id.new" / "in the way", "");
  EXPECT_THROW(makeDesktop(), std::runtime_error) << "nobody plays under an id that isn't kept";
}

// With another id, a guest would be a newcomer.
TEST_F(Desktops, DamagedIdIsNotReplaced) {
  const Path file = folders().data / "device-id";
  writeFile(file, "");
  EXPECT_EQ(makeDesktop()->facts.id + "\n", readFile(file)) << "an empty one has nothing to keep";
  // A stored id takes 33 bytes with its line end, so the second text has the right length but
  // holds no id.
  for (const std::string& damaged : {std::string("\n"), std::string(33, '\0')}) {
    writeFile(file, damaged);
    EXPECT_THROW(makeDesktop(), std::runtime_error);
    EXPECT_EQ(readFile(file), damaged);
  }
  deleteFile(file);
  // A folder in place of the file can't be read, which must not count as a missing id.
  std::filesystem::create_directory(file);
  EXPECT_THROW(makeDesktop(), std::runtime_error);
}

TEST_F(Desktops, LanguageFollowsSystemSettings) {
  // The script of Chinese follows from the country, and the plain C locale counts as American
  // English.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"ko_KR.UTF-8", "ko", "KR"},
      {"zh_CN.UTF-8", "zh-Hans", "CN"},
      {"zh_TW.UTF-8", "zh-Hant", "TW"},
      {"C.UTF-8", "en", "US"},
  };
  for (const auto& [setting, spoken, country] : cases) {
    setenv("LANG", setting, 1);
    const auto desktop = makeDesktop();
    EXPECT_EQ(desktop->facts.language, spoken) << setting;
    EXPECT_EQ(desktop->facts.country, country) << setting;
  }
}

TEST(Device, OpensNothingButWebPages) {
  Browser browser;
  setLogOutput(false);
  for (const char* wrong :
       {"", "file:///etc/passwd", "/bin/sh", "--help", "ftp://a.example", "https://a.example/ b",
        "https://a.example/`b`", "https://a.example/\"", "https://a.example/\n", " https://a.example"})
    EXPECT_FALSE(browser.openAddress(wrong)) << wrong;
  setLogOutput(true);
  EXPECT_TRUE(browser.openAddress("https://a.example/page?v=0.5&x=%20#top"));
  // Only the accepted address has got through to open().
  EXPECT_THAT(browser.opened, testing::ElementsAre("https://a.example/page?v=0.5&x=%20#top"));
}
