#include "community/ranking/ranking_popup_manager.h"
#include "core/base/setting_manager.h"
#include "engine/ui/list.h"
#include "screen_test.h"

using namespace engine;

using RecordsTest = ScreenTest;

TEST_F(RecordsTest, RecordCardShowsFiguresOfModes) {
  enterLobby([](PlayerState& account) {
    RecordInfo& record = account.record_info;
    record.TotalDefence = 999'999;
    record.TotalDefenceRound = 1037;
    record.TotalDefenceKill = 1'250'000;
    record.TotalSummonWin = 7;
  });
  go("RecordCard");
  EXPECT_EQ(textAt("DEFENCE/Figures/RecordValues"), "999,999\n1037\n1,250K\n0");
  EXPECT_EQ(textAt("DEFENCE/Figures/RecordTitles"), "Battles\nBest round\nFoes felled\nHeroes fallen");
  EXPECT_EQ(textAt("SUMMON/Figures/RecordValues"), "0\n7\n0\n0");
  EXPECT_EQ(textAt("userText"), "Rowan");
  EXPECT_FALSE(isShown("GooglePlayLeaderBoardButton"));
  back();
  EXPECT_FALSE(isShown("SmartGoggles"));

  SettingManager::Instance()->settingData.googleId = "someone";
  go("RecordCard");
  go("GooglePlayLeaderBoardButton", 0.2f);
  go("GooglePlayLeaderBoardButton");
  EXPECT_TRUE(isShown("Leaderboard")) << "the second press came too soon";
  look("leaderboards");
  go("GooglePlayLeaderBoardButton");
  EXPECT_FALSE(isShown("Leaderboard"));
}

TEST_F(RecordsTest, RankingShowsThirtyInOrder) {
  enterLobby();
  std::vector<TopRanking> list(31, {"Bea", 1234, 9});
  list[0].s = 2'500'000;
  list[3].nickname = "Rowan";
  RankingPopupManager::SetRankingList(RankingPopupManager::DEFENCE, list);
  wait();
  look("ranking");
  EXPECT_EQ(findShown("RankingPopup/Box/Rows")->get<List>()->rowCount(), 30);
  EXPECT_EQ(textAt("Place 0/Desc"), "2,500K pts");
  EXPECT_EQ(textAt("Place 1/Rank") + textAt("Place 1/MaxRound"), "No. 2Round 9");
  go("RankingPopup/Box/Head/Close");

  RankingPopupManager::SetRankingList(RankingPopupManager::DEFAULT, list);
  EXPECT_EQ(textAt("Place 1/MaxRound"), "");
  RankingPopupManager::SetRankingList(RankingPopupManager::DEFAULT, {});
  EXPECT_TRUE(isShown("NoRanking"));
  EXPECT_FALSE(isShown("Place 0"));
}
