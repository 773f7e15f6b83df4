// The two lists of the ranking rewards: the rankings of one part of the game, and the players of one ranking.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/event.h"
#include "rewards/weekly/weekly_reward_requests.h"

class WeeklyRewardScript;

class WeeklyRewardKindUIData : public engine::Component {
  COMPONENT(WeeklyRewardKindUIData, engine::Component)

  static inline engine::Event<int> ClickAction;  // the ranking's id
  void SetData(const WeeklyRewardScript& script, bool isSelected);
  void OnClick() { ClickAction(id); }
  OPERATIONS(OnClick)

  engine::Ref<engine::Text> Title, Desc;
  GameObject Choice;
  FIELDS(Title, Desc, Choice)

 private:
  int id = 0;
};

class WeeklyRewardKindUIManager : public engine::Component {
  COMPONENT(WeeklyRewardKindUIManager, engine::Component)

  engine::Event<int> InitKindAction;  // when a kind is chosen, sends the id of its first ranking
  void InitKind(int kind);
  void SetSelected(int id);  // shows the ranking among those of its kind

  void OnClickPrevKind();
  void OnClickNextKind();
  OPERATIONS(OnClickPrevKind, OnClickNextKind)

  engine::Ref<engine::Text> SelectedContentKindText;
  engine::Ref<engine::Image> SelectedContentKindImage;
  std::vector<engine::Ref<engine::Sprite>> ContentKindIcons;
  engine::Ref<engine::List> loopScrollRect;
  FIELDS(SelectedContentKindText, SelectedContentKindImage, ContentKindIcons, loopScrollRect)

 private:
  void InitList();

  int selectedKind = 0, selectedID = 0;
};

class WeeklyRewardRankingUIData : public engine::Component {
  COMPONENT(WeeklyRewardRankingUIData, engine::Component)

  static inline engine::Event<const std::string&, int> ClickAction;  // nickname and score
  void SetData(const RewardRankUser& ranked, bool isSelected);
  void OnClick() { ClickAction(std::string(user.nickname), user.score); }
  OPERATIONS(OnClick)

  engine::Ref<engine::Text> Rank, NickName, Score;
  GameObject Choice;
  FIELDS(Rank, NickName, Score, Choice)

 private:
  RewardRankUser user;
};

class WeeklyRewardRankingUIManager : public engine::Component {
  COMPONENT(WeeklyRewardRankingUIManager, engine::Component)

  void InitList(const std::vector<RewardRankUser>& players);
  void InitMyRank(int place, int score);  // shows a separate row if the place is beyond the list
  void SetSelected(const std::string& nickname);

  engine::Ref<engine::List> loopScrollRect;
  GameObject NoListPanel, MyRank;
  engine::Ref<engine::Text> MyRankingRank, MyRankingNickname, MyRankingScore;
  FIELDS(loopScrollRect, NoListPanel, MyRank, MyRankingRank, MyRankingNickname, MyRankingScore)

 private:
  std::string selectedNickname;
};
