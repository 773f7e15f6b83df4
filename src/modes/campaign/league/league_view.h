// The league's view: the player's standing and boxes, the best players with their heroes, the ranking and the rules.
// Its battles start from the panel below.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"

class HeroLineupController;
class Podium;
class UserBanner;
struct HeroInfo;
struct LeagueMain;
struct LeagueTable;

// A row of the ranking.
class LeagueRankPanel : public engine::Component {
  COMPONENT(LeagueRankPanel, engine::Component)

  struct Player {
    int rank = 0;  // 0: an empty row
    std::string nickname, clanname;
    int winningPoint = 0;
  };
  void SetData(const Player& player, std::function<void()> action);
  void OnClick();
  OPERATIONS(OnClick)

  engine::Ref<engine::Text> Rank, Nickname, Clanname, Score;
  FIELDS(Rank, (Nickname, "NickName"), Clanname, Score)

 private:
  std::function<void()> clickAction;
};

class LeagueView : public engine::Component {
  COMPONENT(LeagueView, engine::Component)

  void OnClickMyRank();
  void OnClickTop(int index);
  void OnClickRankList();
  void OnClickRules();
  void OnClickAnalysis();
  void OnClickAnalysisText() { showPage(Platform); }
  void OnClickReward();
  void OnClickAprilFoolLulu();
  OPERATIONS(OnClickMyRank, OnClickTop, OnClickRankList, OnClickRules, OnClickAnalysis, OnClickAnalysisText,
             OnClickReward, OnClickAprilFoolLulu)

  void UpdateLeaguMain(const LeagueMain& reply);
  void updatePlatform(const std::string& nickname, int winningPoint);

  std::vector<engine::Ref<engine::Text>> RankTextForTop;
  GameObject Boxs, Platform, RankList, Rules, Analysis;  // the pages
  GameObject BoxNormal, BoxOpened, BoxOpenEffect, OpenBoxText, NoBoxText, AprilFoolLuluImage;
  engine::Ref<engine::Text> BoxText, MyRankText, RulesText, AnalysisText;
  engine::Ref<engine::Image> MyGrade;
  engine::Ref<UserBanner> TargetUserBanner;
  engine::Ref<Podium> podium, analysed;
  engine::Ref<HeroLineupController> heroLineupController;
  FIELDS(RankTextForTop, Boxs, Platform, RankList, Rules, Analysis, BoxNormal, BoxOpened, BoxOpenEffect, OpenBoxText,
         NoBoxText, AprilFoolLuluImage, BoxText, MyRankText, RulesText, AnalysisText, MyGrade, TargetUserBanner,
         (podium, "Podium"), (analysed, "Analysed"), (heroLineupController, "HeroLineupController"))

  void onCreated() override;
  void onEnabled() override;

 private:
  void showPage(const GameObject& page);
  void showTop(const LeagueTable& table);
  void showStanding();
  void showRanking(std::vector<LeagueRankPanel::Player> players);

  void askToBuyAnalysis(const std::string& nickname);
  void buyAnalysis(const std::string& nickname);
  void updateAnalysis(const std::string& nickname, const std::vector<HeroInfo>& heroes, const std::string& date);

  void updateLeagueBox();
  void showBoxOpen(bool isOpen) const;
  engine::Sequence openBox(int boxCount);
  void askForBox(int boxCount);
  void boxReopen(int boxCount);

  std::vector<LeagueRankPanel::Player> topPlayers;  // empty until they are known
  std::string lastUpdateNickName;                   // the player on the podium
};
