// The party's room and, once the game has started, the conquest's map. Shows the state of ConquestPartyManager and
// ConquestGameManager.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"

class ConquestEndPage;
class ConquestGameUser;
class ConquestMemberInfo;
class ConquestRightPanel;
class ConquestStage;
class ConquestStageDetail;
class PopupMessage;
class UserData;

// Serves as both room and map: OnChangePartyState chooses which group of panels is active, and the
// other handlers fill them. It has no copy of the members or the game's numbers, so a handler can
// be called again at no risk of counting something twice.
class ConquestMainView : public engine::Component {
  COMPONENT(ConquestMainView, engine::Component)

  void OnClickMember(int index);
  void OnClickSecret();
  // Choosing a signal sends nothing yet. OnClickStage sends it with the stage.
  void OnClickBattleSignal() { chooseSignal(ConquestGameManager::Battle); }
  void OnClickHelpSignal() { chooseSignal(ConquestGameManager::Help); }
  void OnClickStage(int id);
  void OnClickActionPointPlus();
  OPERATIONS(OnClickMember, OnClickSecret, OnClickBattleSignal, OnClickHelpSignal, OnClickStage, OnClickActionPointPlus)

  engine::Ref<engine::Text> LimitTimeText, SkeletonKingFuryText, ActionPointText, GoldText, StartCountingText;
  engine::Ref<engine::Text> NextPointText;  // time until the next action point
  engine::Ref<engine::Text> RoomHint, SignalHint;
  GameObject Mask, SecretPanel, Secret, StartCountingPanel;  // only visible in the room
  engine::Ref<engine::Button> SecretButton;
  // The first three are only visible in the game. At most one of BattleChosen and HelpChosen is
  // active.
  GameObject stagePanel, battleSignalPanel, GameStatus, BattleChosen, HelpChosen;
  engine::Ref<ConquestRightPanel> RightPanel;
  engine::Ref<ConquestMemberInfo> MemberInfoPanel;
  engine::Ref<ConquestStageDetail> StageDetail;
  engine::Ref<ConquestEndPage> EndPage;
  // Index i is the same place here, in Figures and in the party's UserList. The length of this
  // list sets how many places are drawn, and Figures must be at least as long.
  std::vector<engine::Ref<ConquestGameUser>> Members;
  std::vector<engine::Ref<engine::Image>> Figures;  // one hero of each member, in the room
  // Tiles are found by their id, not by their position.
  std::vector<engine::Ref<ConquestStage>> stage;
  FIELDS(LimitTimeText, SkeletonKingFuryText, ActionPointText, GoldText, StartCountingText, NextPointText, RoomHint,
         SignalHint, Mask, SecretPanel, Secret, SecretButton, StartCountingPanel, (stagePanel, "StagePanel"),
         (battleSignalPanel, "BattleSignalPanel"), GameStatus, BattleChosen, HelpChosen, RightPanel, MemberInfoPanel,
         StageDetail, EndPage, Members, Figures, stage)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;

 private:
  void OnChangePartyState(ConquestPartyManager::State state);
  void OnChangeUserData();
  void OnChangePartyData();
  void OnChangeResource(UserData& user);
  void OnChangeGameData();
  void OnReciveMacro(const ConquestPartyManager::MacroChatData& phrase);
  void OnchangeStageAll();
  void OnchangeStage(int id);
  void OnGameStart();
  void OnFinish();
  // A coroutine: the party may change during each co_await, so its state must be read again
  // afterwards.
  engine::Sequence countDown();
  void setRightPanel();
  void chooseSignal(ConquestGameManager::SignalKind kind);
  void showHint();
  void onClickBack();
  void closeQuestion() const;

  // The signal for the next stage that the player clicks.
  ConquestGameManager::SignalKind selectSignal = ConquestGameManager::None;
  // Tells OnGameStart whether a countdown is already running.
  engine::SequenceHandle counting;
  // The last question about leaving or buying points, kept for closeQuestion.
  engine::Ref<PopupMessage> question;
};
