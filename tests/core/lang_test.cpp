/*
 * Tests how texts are read from the language tables and shaped for the chosen language: particles,
 * separators, numbers, dates and nouns. Tests write small tables into the content or load the
 * default ones, choose a language with speak, and compare the results. The language is read from
 * the settings at lookup, so most checks need no second init after a change.
 */
#include "core/tables/lang.h"

#include "core/base/setting_manager.h"
#include "core/tables/missing_text.h"
#include "core/tables/text_numbers.h"
#include "core/tables/written.h"
#include "game_test.h"

using namespace engine;

namespace {

struct LangTest : GameTest {
  // Held as a member so that it lasts as long as the test.
  const TextsMayBeMissing inTheseSmallFiles;

  void speak(Lang::Language language) { SettingManager::Instance()->settingData.local = language; }
};

}  // namespace

TEST_F(LangTest, ReadsTextsOfAllLanguages) {
  // A row is a key followed by the Korean, English, Spanish and Chinese text. <c/> stands for a
  // comma and <br> for a line break. Blank lines and both kinds of line ending are accepted.
  content->add("desc_ui",
               "\"HELLO\",\"안녕<c/> {0}\",\"Hello<c/> world\",\"Hola<br>mundo\",\"你好\"\r\n"
               "\r\n"
               "\"ERROR_1005\",\"a\",\"b\",\"c\",\"d\"\n"
               "\"SHORT\",\"a\",\"b\"\n"
               "\n"
               "\"BEHIND\",\"a\",\"b\",\"c\",\"d\"\n");
  content->add("desc", "\"spray_name_7\",\"빨강\",\"red\",\"rojo\",\"红\"");
  EXPECT_TRUE(Lang::Instance()->init());

  EXPECT_EQ(Lang::MSG("HELLO"), "Hello, world");
  EXPECT_EQ(Lang::MSG("HELLO", Lang::spa), "Hola\nmundo");
  EXPECT_EQ(Lang::ERROR_MSG(1005), "b");
  EXPECT_EQ(Lang::ERROR_MSG("1005"), "b");
  // The three parts are joined to the key "spray_name_7".
  EXPECT_EQ(Lang::SCRIPT_MSG("spray", "name", 7), "red");
  speak(Lang::chi);
  EXPECT_EQ(Lang::SCRIPT_MSG("spray", "name", 7), "红");
  EXPECT_EQ(Lang::MSG("SHORT"), "");
  EXPECT_EQ(log.count("desc_ui, line 4: too few texts"), 1);
  // Reading ends at the faulty line, so rows behind it are missing even though init succeeded.
  EXPECT_EQ(Lang::MSG("BEHIND"), "");
}

TEST_F(LangTest, KoreanParticlesMatchPrecedingWord) {
  speak(Lang::kor);
  Lang::Instance()->init();
  // The particle depends on whether the last syllable ends in a consonant. In Unicode, that is so
  // if its distance from U+AC00 isn't divisible by 28: 나 is at 1176 = 42 × 28 and takes 를, while
  // 힣, the last syllable of the block, is at 11171, remainder 27, and takes 을. Anything but Hangul
  // takes 를, as does an empty word.
  const std::pair<const char*, const char*> words[] = {{"책", "을"}, {"나", "를"},    {"힣", "을"},
                                                       {"7", "를"},  {"Maren", "를"}, {"", "를"}};
  for (const auto& [word, particle] : words) EXPECT_EQ(Lang::ToHangleConsonant3(word), particle) << word;
  EXPECT_EQ(Lang::ToHangle("책(을/를) 폈다"), "책을 폈다");
  EXPECT_EQ(Lang::ToHangle("나(은/는) 책(이/가) 좋다. 책(은/는)"), "나는 책이 좋다. 책는");
  EXPECT_EQ(Lang::ToHangle("(을/를)"), "를");
  speak(Lang::eng);
  Lang::Instance()->init();
  // In other languages the text passes through untouched.
  EXPECT_EQ(Lang::ToHangle("as it is"), "as it is");
}

TEST_F(LangTest, JoinedWordsFollowTheLanguage) {
  Lang::Instance()->init();
  // The separator goes between parts, so the first part, added to an empty text, gets none.
  const auto joined = [](void (*add)(std::string&, const std::string&)) {
    std::string text;
    for (const char* const part : {"页", "书"}) add(text, part);
    return text;
  };
  // Three results in a row: "页, 书" twice, then "页 书".
  EXPECT_EQ(joined(addName) + joined(addPhrase) + twoWords("页", "书"), "页, 书页, 书页 书");
  speak(Lang::chi);
  EXPECT_EQ(joined(addName), "页、书");
  EXPECT_EQ(joined(addPhrase), "页，书");
  EXPECT_EQ(twoWords("页", "书"), "页书");
}

TEST_F(LangTest, NumbersInTextsAndTheirNouns) {
  Lang::Instance()->GetPatchMsg();
  const struct {
    const char* text;
    int number;
    const char* told;
  } cases[] = {
      {"{0} {0:hour|hours}", 1, "1 hour"},       {"{0} {0:hour|hours}", 8, "8 hours"},
      {"{0:word} {0:day|days}", 1, "a day"},     {"{0:Word} {0:day is|days are}", 50, "Fifty days are"},
      {"{0:word}, {0:n0}", 2100, "2100, 2,100"}, {"{=1}/{0}, {1} and {none}", 5, "1/5, {1} and {none}"},
      {"{0:Jan|Feb|later}", 2, "Feb"},           {"{0:Jan|Feb|later}", 7, "later"},
  };
  for (const auto& [text, number, told] : cases) EXPECT_EQ(withRowNumbers(text, {number}), told);
}

TEST_F(LangTest, NumbersAndDatesFollowTheLanguage) {
  Lang::Instance()->init();
  const Date date(2026, 6, 10, 12, 1);
  // Evaluated at each call, so the same values can be written again after the language has
  // changed.
  const auto all = [&] { return written(4846000) + "; " + written(0.075, "0.###") + "; " + dayAndTime(date); };
  EXPECT_EQ(all(), "4,846,000; 0.075; 10 June 2026, 12:01");
  // Ages are cut to whole units, but never below one minute: 59 seconds are "1 min ago".
  const std::pair<int, const char*> ages[] = {
      {59, "1 min ago"}, {3599, "59 min ago"}, {3600, "1 h ago"}, {86400, "1 d ago"}};
  for (const auto& [age, words] : ages) EXPECT_EQ(timeSince(age), words);
  speak(Lang::spa);
  EXPECT_EQ(all(), "4.846.000; 0,075; 10/6/2026 12:01");
  // The language given here takes precedence over the one in the settings, which is Spanish at
  // this point.
  EXPECT_EQ(withNumbers("{clanPrice:n0}", Lang::kor) + withNumbers(" {clanPrice:n0}", Lang::spa), "3,000 3.000");
}

TEST_F(LangTest, InitFailsWithoutContent) {
  Resources::assetManager = std::make_unique<NoAssetBundleManager>();
  EXPECT_FALSE(Lang::Instance()->init());
  EXPECT_EQ(log.count("desc_ui: there is no such file"), 1);
  // This text is there without any table, while TIME_S depends on the files and stays empty.
  EXPECT_EQ(Lang::MSG("PATCH_INTEGRITY_CHECK"), "Checking {0} / {1}");
  EXPECT_EQ(Lang::MSG("TIME_S"), "");
}
