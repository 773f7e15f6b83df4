#include "core/tables/lang.h"
#include "data/player/user_data.h"
#include "lobby/ui_view_manager.h"
#include "research/research_panel.h"
#include "research/research_requests.h"
#include "screen_test.h"
#include "shop/shop_requests.h"

using namespace engine;

namespace {

struct ResearchViewTest : ScreenTest {
  void open(const std::string& kind, const Preparation& preparation) {
    enterLobby(preparation);
    UIViewManager::Instance()->PushView(View::research, kind);
    wait();
  }
  void research(const std::string& goal) {
    go(goal + "/InfoButton");
    go(goal + "/ResearchButton", 2.5f);
  }
  static std::string first(const std::string& list) { return findShown(list + "/Viewport/Content")->child(0)->name; }
};

}  // namespace

TEST_F(ResearchViewTest, ModResearchShowsMissingThings) {
  open("", prepared::rich() + prepared::owning(Goods().AddMod(102, 3)));
  EXPECT_EQ(first("ModList"), "Goal102");
  EXPECT_TRUE(isShown("ModTab/NewMark"));
  go("Goal103/InfoButton");
  go("Goal103/TraceButton");
  EXPECT_NE(takeBoxText().find(Lang::MSG("OBTAIN_PATH")), std::string::npos);

  research("Goal102");
  EXPECT_EQ(PlayerState::count(stored().mod_info, 202), 1);
  EXPECT_EQ(first("ModList"), "Goal101");
  EXPECT_FALSE(isShown("ModTab/NewMark"));
  EXPECT_TRUE(isShown("Goal102/InfoButton")) << "it can be made again";
}

TEST_F(ResearchViewTest, FirstUnmetConditionIsNamed) {
  logIn("Rowan", prepared::stagesCompleted(4) + [](PlayerState& account) { account.gold = 7000, account.chip = 0; });
  for (const auto& [goal, key] : {std::pair{1, ""},
                                  {101, "MOD1"},
                                  {103, "SPRAY"},
                                  {201, "ITEM1"},
                                  {402, "DEFENCE"},
                                  {403, "LEAGUE"},
                                  {505, "WORLD"},
                                  {506, "GOLD"},
                                  {603, "WORLDCHALLENGE"},
                                  {604, "SYNC"}})
    EXPECT_EQ(conditionsOf(*ResearchScript::GET(goal)).firstUnmet, key) << goal;
}

TEST_F(ResearchViewTest, OwnedHeroCountsAsComplete) {
  open("HERO", prepared::rich() + prepared::stagesCompleted(4) + prepared::owning(Goods().AddHero(4)));
  EXPECT_TRUE(isShown("Goal506/CompleteButton"));
  EXPECT_FALSE(isShown("HeroTab/NewMark"));
  EXPECT_EQ(ask<ResearchReward>(506).E, "121");
  EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(121));
}

TEST_F(ResearchViewTest, ResearchBringsHero) {
  open("HERO", prepared::rich() + prepared::stagesCompleted(6));
  research("Goal505");
  EXPECT_TRUE(stored().findHero(6));
  EXPECT_TRUE(isShown("Goal505/CompleteButton"));
}

TEST_F(ResearchViewTest, ResearchRefusesUnusableReward) {
  open("MOD", prepared::rich() + prepared::stagesCompleted(8) +
                  prepared::owning(Goods().AddMod(101, 3).AddMod(201, UIDefine::MOD_HAVE_MAX)));
  const auto refusal = [this](const std::string& goal) {
    go(goal + "/InfoButton");
    look(goal);
    go(goal + "/ResearchButton");
    return takeBoxText();
  };
  EXPECT_EQ(refusal("Goal101"), Lang::MSG("RESEARCH_COUNT_OVER"));
  go("SkinTab");
  EXPECT_EQ(refusal("Goal302"), Lang::MSG("RESEARCH_SKIN_ERROR"));
  for (const int goal : {101, 302}) EXPECT_FALSE(ask<ResearchReward>(goal).IsSucceed()) << goal;
}

TEST_F(ResearchViewTest, WonBannerCanBeEquipped) {
  open("BANNER", prepared::stagesCompleted(15));
  research("Goal401");
  EXPECT_EQ(textAt("Goal405/CompleteButton"), Lang::MSG("EQUIP_ON"));
  go("Goal401/EquipButton");
  EXPECT_EQ(stored().banner, 1);
  EXPECT_TRUE(isShown("Goal401/CompleteButton"));
  EXPECT_TRUE(isShown("Goal405/EquipButton"));
  go("Goal402/Reward");
  EXPECT_TRUE(textAt("Goal402/Desc").starts_with("[" + Lang::MSG("BANNER_INFO")));
}

TEST_F(ResearchViewTest, BackFromBookKeepsTab) {
  open("HERO", {});
  go("SkinTab");
  go("Goal301/Reward", 1.5f);
  EXPECT_EQ(UIViewManager::Instance()->NowView(), View::book);
  back(1.5f);
  EXPECT_TRUE(isShown("SkinList"));
}
