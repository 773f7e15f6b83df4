// Tables of clans, chat, reviews and questions.
#include "community/book/review_macro_script.h"
#include "community/clan/clan_mission_script.h"
#include "community/support/faq_script.h"
#include "data/player/ui_data_manager.h"
#include "data/tables/macro_script.h"
#include "game_test.h"

namespace {

struct CommunityTablesTest : GameTest {
  CommunityTablesTest() { UIDataManager::Instance()->Init(); }

  template <class Script>
  bool load(const std::string& text) {
    content->add(Script::GET_SCRIPT_NAME(), text);
    return Script::INIT();
  }
};

}  // namespace

TEST_F(CommunityTablesTest, PhrasesBelongToOneOrAllChannels) {
  ASSERT_TRUE(load<MacroScript>("4,1,0,0\n2,2,0,0\n3,3,0,0\n1,2,0,0\n"));
  const auto ids = [](MacroScript::Kind kind) {
    std::vector<int> found;
    for (const auto& phrase : MacroScript::GET_LIST(kind)) found.push_back(phrase->id);
    return found;
  };
  EXPECT_EQ(ids(MacroScript::Clan), (std::vector{4, 2, 1}));
  EXPECT_EQ(ids(MacroScript::Conquest), (std::vector{4, 3}));
}

TEST_F(CommunityTablesTest, ClanMissionHasOneGoal) {
  ASSERT_TRUE(load<ClanMissionScript>("1,0,0,0,30,0\n2,0,0,0,0,0\n3,0,0,0,0,9\n"));
  EXPECT_EQ(ClanMissionScript::GET(1)->GetClanMissionCount(), 30);
  EXPECT_EQ(ClanMissionScript::GET(2)->GetClanMissionCount(), 0);
  EXPECT_EQ(ClanMissionScript::GET(3)->GetClanMissionCount(), 9);
}

TEST_F(CommunityTablesTest, QuestionKindsAreNamedByFirstQuestion) {
  EXPECT_EQ(FAQScript::GET_KIND_NAMES(),
            (std::vector<std::string>{"Battles", "Heroes", "Gold and balls", "Clan and account"}));
  ASSERT_TRUE(load<FAQScript>("3,2\n1,1\n4,2\n"));
  EXPECT_EQ(FAQScript::GET_KIND_NAMES(), (std::vector<std::string>{"Heroes", "Battles"}));
}
