/*
 * Pins the texts and colours that the interface builds from constants, and the rule that decides
 * which addresses count as game servers. The first two tests are tables of input and expected
 * output, read with the default language. The last one changes the global deployment settings and
 * puts them back.
 */
#include "core/base/deployment.h"
#include "core/tables/lang.h"
#include "core/ui/ui_define.h"
#include "core/ui/zq_color.h"
#include "engine/ui/theme.h"
#include "game_test.h"

using namespace engine;

namespace {

struct ConstantsTest : GameTest {
  // The formats take words such as month names from the language tables, so these are loaded
  // before each test.
  ConstantsTest() { Lang::Instance()->init(); }
};

}  // namespace

TEST_F(ConstantsTest, FormatsOfAmountsAndTimes) {
  // Amounts are cut, not rounded: from a million on, 1,234,567 becomes 1,234K. A goal is red until
  // it is reached. Countdowns drop what is smaller than their last unit, so 86,399.9 seconds are
  // 23 h 59 min and 59.9 are 59 s. The first flag adds "left"; the second leaves whole days, so
  // 180,000 seconds, a little over two days, are "2 days".
  const std::pair<std::string, const char*> cases[] = {
      {UIDefine::POINT_WITH_K(999'999), "999,999"},
      {UIDefine::POINT_WITH_K(1'000'000), "1,000K"},
      {UIDefine::POINT_WITH_K(1'234'567), "1,234K"},
      {UIDefine::TEXT_WITH_COUNT("Ball", 1200), "Ball x 1,200"},
      {UIDefine::TEXT_WITH_GOAL("Ball", 3, 1200), "Ball x <color=red>1,200</color>"},
      {UIDefine::TEXT_WITH_GOAL("Ball", 1200, 1200), "Ball x 1,200"},
      {UIDefine::TIME_STRING(2026, 3, 1, 9, 5), "1 March 2026, 09:05"},
      {UIDefine::COUNTDOWN_STRING(86'399.9, false, false), "23 h 59 min"},
      {UIDefine::COUNTDOWN_STRING(93'600, false, false), "1 d 2 h"},
      {UIDefine::COUNTDOWN_STRING(86'400, false, true), "1 day"},
      {UIDefine::COUNTDOWN_STRING(180'000, false, true), "2 days"},
      {UIDefine::COUNTDOWN_STRING(60, true, false), "1 min left"},
      {UIDefine::COUNTDOWN_STRING(59.9, false, false), "59 s"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST_F(ConstantsTest, Colours) {
  EXPECT_EQ(ZQColor::SetColorHtml(ZQColor::YELLOW, "1"), "<color=#E29D3BFF>1</color>");
  EXPECT_EQ(ZQColor::GetColor(ZQColor::RED).toHexWithAlpha(), "CA1818FF");
  // Alpha is cut to a whole number: 0.5 × 255 = 127.5 becomes 7F (127), and below 0.05 × 255 =
  // 12.75 becomes 0C (12).
  EXPECT_EQ(ZQColor::GetColor(ZQColor::RED, 0.5f).toHexWithAlpha(), "CA18187F");
  EXPECT_EQ(ZQColor::GetColor(ZQColor::RED, 0.05f).toHexWithAlpha(), "CA18180C");
  EXPECT_EQ(UIDefine::GET_RANK_COLOR_STRING(UIDefine::MAX), "#8040FFFF");
  // Colour and string of a rank are kept separately, so they are compared for each rank from NONE
  // to MAX.
  for (int rank = UIDefine::NONE; rank <= UIDefine::MAX; ++rank)
    EXPECT_EQ("#" + UIDefine::GET_RANK_COLOR(rank).toHexWithAlpha(), UIDefine::GET_RANK_COLOR_STRING(rank));
  // These colours exist both here and in the theme of the engine. Changing one side alone fails
  // this check.
  const std::pair<ZQColor::Color, const char*> alsoInTheTheme[] = {
      {ZQColor::NORMAL, "text"}, {ZQColor::YELLOW, "warning"}, {ZQColor::RED, "danger"}, {ZQColor::GREEN, "good"}};
  for (const auto& [color, name] : alsoInTheTheme) EXPECT_EQ(ZQColor::GetColor(color), themeColor(name)) << name;
}

TEST_F(ConstantsTest, GameServersAreLimitedToKnownHosts) {
  deployment().gameHosts = {"game.example"};
  const std::pair<const char*, bool> cases[] = {
      {"https://game.example/", true},
      {"https://game.example:8443/ZQ1/", true},
      {"http://127.0.0.1:8090/", true},
      {"http://localhost/", true},
      {"http://[::1]:8090/", true},
      {"http://127.0.0.1.evil.example/", false},
      {"http://game.example/", false},
      {"https://evil.example/", false},
      {"https://game.example.evil/", false},
      {"https://game.example@evil.example/", false},
      {"https://evil.example/?game.example/", false},
      {"evil.example/x?://localhost/", false},
      {"http://localhost", false},
      {"file://localhost/", false},
      {"game.example", false},
      {"", false},
  };
  for (const auto& [url, known] : cases) EXPECT_EQ(UIDefine::IS_GAME_SERVER(url), known) << url;
  // The settings are global, so the host would otherwise stay known in later tests.
  deployment() = {};
}
