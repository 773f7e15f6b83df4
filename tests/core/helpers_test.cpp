/*
 * Covers small helpers: files and records in the data folder, server times, fading text, the back
 * key, removal of characters without glyphs, and grid vectors. The record tests matter most, as
 * they make sure that a damaged file of the player is set aside and not overwritten. Tests that
 * touch files or time use the fixture, which supplies the folders and the log.
 */
#include "core/base/engine_extensions.h"
#include "core/base/file_in_output.h"
#include "core/base/int_vector2.h"
#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "core/ui/plain_text.h"
#include "engine/device/input.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "game_test.h"

using namespace engine;

namespace {

struct HelpersTest : GameTest {
  // The offset is global and would shift the times in later tests.
  ~HelpersTest() override { setLocalOffset({}); }
};

}  // namespace

TEST_F(HelpersTest, FileInOutputReadsFirstLine) {
  EXPECT_FALSE(FileInOutput::readStringFromFile("a"));
  FileInOutput::writeStringToFile("old", "a");
  FileInOutput::writeStringToFile("abc\nrest", "a");
  // Reading stops at the first line, though the file holds both lines and a line break added at
  // the end.
  EXPECT_EQ(FileInOutput::readStringFromFile("a"), "abc");
  EXPECT_EQ(readFile(folders().data / "a"), "abc\nrest\n");

  // A full path is used as it is, while plain names end up in the data folder.
  const std::string elsewhere = (folder.path / "b").string();
  FileInOutput::writeStringToFile("x", elsewhere);
  EXPECT_TRUE(fileExists(elsewhere));
  writeFile(folders().data / "empty", "");
  // An empty file has no first line, so it reads like a missing one.
  EXPECT_FALSE(FileInOutput::readStringFromFile("empty"));
}

TEST_F(HelpersTest, DamagedRecordsAreKept) {
  using enum FileInOutput::Found;
  // The 7 shows that a failed read leaves the caller's value alone.
  std::vector<int> record{7};
  EXPECT_EQ(FileInOutput::readRecord("record", record), Nothing);
  // An empty file counts as no record, not as a damaged one, and isn't reported.
  writeFile(folders().data / "record", "");
  EXPECT_EQ(FileInOutput::readRecord("record", record), Nothing);
  EXPECT_EQ(log.all(), "");

  std::filesystem::create_directory(folders().data / "record.damaged-2");  // the name is in use
  // Each damaged record is renamed to the next free number: "first" gets 1, and "second" gets 3
  // because 2 is taken.
  for (const char* text : {"first", "second"}) {
    FileInOutput::write(text, "record");
    EXPECT_EQ(FileInOutput::readRecord("record", record), Damaged);
  }
  // The name is free again after the renaming, so a folder can take it. A folder counts as damaged
  // too and is moved with its contents.
  writeFile(folders().data / "record" / "third", "in a folder");
  EXPECT_EQ(FileInOutput::readRecord("record", record), Damaged);
  EXPECT_EQ(record, std::vector{7});
  FileInOutput::write("[1]", "record");
  EXPECT_EQ(FileInOutput::readRecord("record", record), Record);
  EXPECT_EQ(record, std::vector{1});
  EXPECT_EQ(readFile(folders().data / "record.damaged-1"), "first");
  EXPECT_EQ(readFile(folders().data / "record.damaged-3"), "second");
  EXPECT_EQ(readFile(folders().data / "record.damaged-4" / "third"), "in a folder");
  // One report for each of the three damaged records.
  EXPECT_EQ(log.count("record: "), 3);
}

TEST_F(HelpersTest, DamagedRecordStaysIfItCannotBeRenamed) {
  std::vector<int> record;
  // A suffix such as ".damaged-1" makes 260 characters, more than the 255 that common file systems
  // allow, so renaming fails.
  const std::string name(250, 'a');  // no longer name is possible
  FileInOutput::write("damaged", name);
  EXPECT_EQ(FileInOutput::readRecord(name, record), FileInOutput::Found::Damaged);
  // Writing must fail as long as the damaged file can't be set aside, or its contents would be
  // lost.
  EXPECT_THROW(FileInOutput::write("[1]", name), std::runtime_error);
  EXPECT_EQ(readFile(folders().data / name), "damaged");
  EXPECT_EQ(log.count("can't be renamed"), 1);

  writeFile(folders().data / name, "[2]");  // the player has mended it
  // A successful read lifts the block, so the write below goes through.
  EXPECT_EQ(FileInOutput::readRecord(name, record), FileInOutput::Found::Record);
  FileInOutput::write("[3]", name);
  EXPECT_EQ(readFile(folders().data / name), "[3]");
}

TEST_F(HelpersTest, ServerTimesAreConvertedToLocalTime) {
  Lang::Instance()->init();
  setLocalOffset(std::chrono::hours(9));
  const Date date = TimeUtil::ConverterServerTimeToDateTimeUTC("2020-03-01 00:00:00");
  // Equality compares the moment and parts() gives local time: midnight UTC equals Date(2020, 3,
  // 1) and is 9 o'clock at an offset of 9 hours.
  EXPECT_EQ(date, Date(2020, 3, 1));
  EXPECT_EQ(date.parts().hour, 9);
  EXPECT_EQ(TimeUtil::ConverterServerTimeToDateTimeUTC("soon"), Date());
  // Text that is no time comes back unchanged, so ", soon" simply continues the first result.
  EXPECT_EQ(TimeUtil::localTimeText("2020-03-01 00:00:00") + TimeUtil::localTimeText(", soon"),
            "1 March 2020, 09:00, soon");

  // Times ending in Z are moved to local time; without it they are only reformatted, so 05:00
  // stays 05:00. Unreadable times and unpaired tags stay as written and must not keep a later tag
  // from being converted.
  const std::pair<const char*, const char*> cases[] = {
      {"From <time>2020-03-01T00:00:00Z</time>!", "From 1 March 2020, 09:00!"},
      {"<time>2020-03-01 05:00</time>; <time>2020-03-01 05:00</time>", "1 March 2020, 05:00; 1 March 2020, 05:00"},
      {"<time>soon</time> <time>2020-03-01T00:00Z</time>", "<time>soon</time> 1 March 2020, 09:00"},
      {"</time> <time>2020-03-01T00:00Z</time>", "</time> 1 March 2020, 09:00"},
      {"open <time>2020-03-01", "open <time>2020-03-01"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(TimeUtil::ConverterUTCToTime(text), expected);
}

TEST_F(HelpersTest, TextFadeAndBackKey) {
  const Ref<Text> text = create("text")->add<Text>();
  EngineExtensions::playFadeInOut(text, 1);
  EXPECT_EQ(text->color().a, 1);
  // Half of the one-second fade has passed, so the text is at its most transparent.
  app->runFor(0.5f);
  EXPECT_NEAR(text->color().a, 0, 0.02);

  // Height is ignored: the differences of 3 and 4 give 5.
  EXPECT_EQ(EngineExtensions::Distance2D({0, 5, 0}, {3, -7, 4}), 5);
  EXPECT_EQ(EngineExtensions::readStreamingFile("nothing.txt"), "");

  // Press and release arrive before the same frame. The key must still be noticed, which happens
  // one frame later.
  input().feedKeyDown(Key::Escape);
  input().feedKeyUp(Key::Escape);
  app->frame();
  EXPECT_FALSE(EngineUtil::isBackKey());
  app->frame();
  EXPECT_TRUE(EngineUtil::isBackKey());
}

TEST(PlainTextTest, CharactersWithoutGlyphsAreRemoved) {
  // Only the character goes, so the spaces around it remain and "Hi  마렌" has two. If nothing
  // visible is left, "…" is shown instead, but a text that was empty or blank from the start stays
  // as it is.
  const std::pair<const char*, const char*> cases[] = {
      {"Hi 👋🏽 마렌 𠮷!", "Hi  마렌 𠮷!"},
      {"I ♥️ ink", "I ♥ ink"},
      {"👩‍🚀", "…"},
      {" 🇰🇷\n", "…"},
      {"", ""},
      {" ", " "},
  };
  for (const auto& [written, shown] : cases) EXPECT_EQ(plainText(written), shown);
}

TEST(IntVector2Test, DistanceAndArithmetic) {
  const IntVector2 a{1, 2}, b{4, -2};
  // Distance counts steps along the axes: 3 + 4 = 7.
  EXPECT_EQ(a.Distance(b), 7);
  EXPECT_EQ(a + b, (IntVector2{5, 0}));
  EXPECT_EQ(a - b, (IntVector2{-3, 4}));
  EXPECT_EQ(b.ToString(), "IntVector2 [ x: 4 y: -2 ]");
}
