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
  ~HelpersTest() override { setLocalOffset({}); }
};

}  // namespace

TEST_F(HelpersTest, FileInOutputReadsFirstLine) {
  EXPECT_FALSE(FileInOutput::readStringFromFile("a"));
  FileInOutput::writeStringToFile("old", "a");
  FileInOutput::writeStringToFile("abc\nrest", "a");
  EXPECT_EQ(FileInOutput::readStringFromFile("a"), "abc");
  EXPECT_EQ(readFile(folders().data / "a"), "abc\nrest\n");

  const std::string elsewhere = (folder.path / "b").string();
  FileInOutput::writeStringToFile("x", elsewhere);
  EXPECT_TRUE(fileExists(elsewhere));
  writeFile(folders().data / "empty", "");
  EXPECT_FALSE(FileInOutput::readStringFromFile("empty"));
}

TEST_F(HelpersTest, DamagedFilesAreRenamed) {
  for (const char* text : {"first", "second"}) {
    FileInOutput::writeStringToFile(text, "record");
    FileInOutput::setAside("record", "no JSON");
  }
  EXPECT_FALSE(FileInOutput::readStringFromFile("record"));
  EXPECT_EQ(FileInOutput::readStringFromFile("record.damaged-1"), "first");
  EXPECT_EQ(FileInOutput::readStringFromFile("record.damaged-2"), "second");
  EXPECT_EQ(log.count("record: no JSON"), 2);
}

TEST_F(HelpersTest, ServerTimesAreConvertedToLocalTime) {
  Lang::Instance()->init();
  setLocalOffset(std::chrono::hours(9));
  const Date date = TimeUtil::ConverterServerTimeToDateTimeUTC("2020-03-01 00:00:00");
  EXPECT_EQ(date, Date(2020, 3, 1));
  EXPECT_EQ(date.parts().hour, 9);
  EXPECT_EQ(TimeUtil::ConverterServerTimeToDateTimeUTC("soon"), Date());
  EXPECT_EQ(TimeUtil::localTimeText("2020-03-01 00:00:00") + TimeUtil::localTimeText(", soon"),
            "1 March 2020, 09:00, soon");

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
  app->runFor(0.5f);
  EXPECT_NEAR(text->color().a, 0, 0.02);

  EXPECT_EQ(EngineExtensions::Distance2D({0, 5, 0}, {3, -7, 4}), 5);
  EXPECT_EQ(EngineExtensions::readStreamingFile("nothing.txt"), "");

  input().feedKeyDown(Key::Escape);
  input().feedKeyUp(Key::Escape);
  app->frame();
  EXPECT_FALSE(EngineUtil::isBackKey());
  app->frame();
  EXPECT_TRUE(EngineUtil::isBackKey());
}

TEST(PlainTextTest, CharactersWithoutGlyphsAreRemoved) {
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
  EXPECT_EQ(a.Distance(b), 7);
  EXPECT_EQ(a + b, (IntVector2{5, 0}));
  EXPECT_EQ(a - b, (IntVector2{-3, 4}));
  EXPECT_EQ(b.ToString(), "IntVector2 [ x: 4 y: -2 ]");
}
