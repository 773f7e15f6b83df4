// The rankings of the week and the month: who leads, where the player stands, and the unclaimed reward for an earlier
// week or month. Ann, the cat, comments on each ranking when it is first opened.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/fields.h"

class Podium;
class TalkEvent;
class WeeklyRewardKindUIManager;
class WeeklyRewardRankingUIManager;
struct RankedPlayer;
struct RewardRanking;

class WeeklyRewardView : public engine::Component {
  COMPONENT(WeeklyRewardView, engine::Component)
  enum REWARD_SORT { WEEKLY = 0, MONTHLY = 1 };
  enum BOARD_CONTENT_TYPE { NONE = 0, HELP = 1, REWARD = 2, MY_RANK = 3 };

  // Kind and id may be 0: the first one.
  static std::string BuildInitData(int sort, int kind, int id);

  void OnClickChangeRewardSort();
  void OnClickRewardButton();
  void OnClickMyRank();  // a press on the player's own row
  void OnClickLineUp();
  void OnClickHelpButton();
  void OnClickMyRankButton();
  void OnClickTalkEventBack();
  OPERATIONS(OnClickChangeRewardSort, OnClickRewardButton, OnClickMyRank, OnClickLineUp, OnClickHelpButton,
             OnClickMyRankButton, OnClickTalkEventBack)

  engine::Ref<WeeklyRewardKindUIManager> kindUIManager;
  engine::Ref<WeeklyRewardRankingUIManager> rankingUIManager;
  engine::Ref<Podium> podium;
  engine::Ref<engine::Text> RewardSortText, BoardText;
  engine::Ref<engine::Button> RewardButton;
  GameObject Board;
  engine::Ref<engine::CanvasGroup> Ann;  // at her desk
  engine::Ref<engine::ScrollView> BoardScroll;
  engine::Ref<TalkEvent> talkEvent;
  FIELDS(kindUIManager, rankingUIManager, podium, RewardSortText, BoardText, RewardButton, Board, Ann, BoardScroll,
         talkEvent)

  void onCreated() override;
  void onEnabled() override;

 private:
  struct SpeechData {
    std::vector<int> IDList;  // rankings that Ann has commented on
    FIELDS(IDList)
  };

  void InitAction(const std::string& data);
  void askForPlaces();
  void followRewards();
  void showTitles();
  bool isEnableGetReward() const;
  void updateRewardButton();
  void received();

  void OnClickRewardKind(int id);
  void showRanking(const RewardRanking& ranking);
  void showNoRanking();
  void OnClickRankData(const std::string& nickname, int score);
  void requestPlayer(const std::string& nickname, int score);  // shows the player on the podium
  void showPlayer(const RankedPlayer& player, const std::string& nickname, int score);
  void SetPlatformMyInfo(const std::string& score);
  void InitPlatform();  // empties the podium

  void showOwnBoard();
  void SetGetRewardBoard();
  void SetMyRankBoard();
  void SetBoardText(BOARD_CONTENT_TYPE type, std::string text);
  engine::Sequence openBoard();
  void CloseBoard();

  void loadSpeechData();
  void SaveSpeechFile() const;
  void speakOnce(int id);
  void SetAnneSpeech(const std::string& text);
  engine::Sequence FadeOutTalkEvent();
  engine::Sequence bringForward(bool isInFront);

  REWARD_SORT selectedRewardSort = WEEKLY;
  int selectedID = 0;  // the ranking's id; 0 until the view is first opened
  std::vector<int> selectedLineup;
  // Whether the board stays open when a ranking or a player is chosen; false once a player was chosen.
  bool isEnable = false;

  // Cached replies, cleared when the view opens.
  std::map<std::pair<REWARD_SORT, int>, std::shared_ptr<const RewardRanking>> savedRankings;
  std::map<std::tuple<REWARD_SORT, int, std::string>, std::shared_ptr<const RankedPlayer>> savedPlayers;

  BOARD_CONTENT_TYPE selectedBoardContentType = NONE;
  std::string boardText;
  engine::SequenceHandle coSetBoardText, coFadeOutTalkEvent;

  std::optional<SpeechData> speechData;
  std::string fileName;
};
