// A stage on the conquest's map, and the panel that describes it and starts its battle.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_script.h"

class HeroLineupController;

class ConquestStage : public engine::Component {
  COMPONENT(ConquestStage, engine::Component)

  void init(int stageId);
  void OnChangeStage();
  void setProgress(ConquestScript::StageKind kind, int progress) const;

  int id = 0;
  engine::Ref<engine::Image> Icon, Progress;
  engine::Ref<engine::Text> Name, HowFar, AttackSignalNumber, HelpSignalNumber;
  std::vector<GameObject> Player;  // one mark for each player at the stage
  GameObject AttackSignal, HelpSignal, Lock, Won;
  FIELDS(id, Icon, Progress, Name, HowFar, AttackSignalNumber, HelpSignalNumber, Player, AttackSignal, HelpSignal, Lock,
         Won)

  void onCreated() override { OnChangeStage(); }

 private:
  void showPlayers(const ConquestGameManager::Stage& state) const;
};

class ConquestStageDetail : public engine::Component {
  COMPONENT(ConquestStageDetail, engine::Component)

  void init(int id);  // also selects the stage for the next battle
  void Close();
  OPERATIONS(Close)

  engine::Ref<ConquestStage> stage;
  GameObject StageInfoPanel, ControlStageInfoPanel, BossInfoPanel;
  engine::Ref<engine::Text> StageKind, StageName, StageMissionName, StageMissionDesc, StageState, StageBuff, StageTip;
  engine::Ref<engine::Text> ControlKind, ControlName, ControlState, ControlBuff;
  engine::Ref<engine::Text> BossKind, BossStage, BossName, BossHp, BossWounds, BossFury, BossBuff, BossState;
  GameObject BossBonus;
  // The progress, what is left to do, and who is fighting there.
  engine::Ref<engine::Text> StageProgress, ControlTask, Fighters;
  engine::Ref<engine::Image> BossImage;
  engine::Ref<HeroLineupController> lineupController;
  FIELDS(stage, StageInfoPanel, ControlStageInfoPanel, BossInfoPanel, StageKind, StageName, StageMissionName,
         StageMissionDesc, StageState, StageBuff, StageTip, ControlKind, ControlName, ControlState, ControlBuff,
         BossKind, BossStage, BossName, BossHp, BossWounds, BossFury, BossBuff, BossBonus, BossState, BossImage,
         StageProgress, ControlTask, Fighters, lineupController)

  void onCreated() override;

 private:
  void follow();
  void showState(const engine::Ref<engine::Text>& line, const ConquestGameManager::Stage& state) const;
  void initInfo(const ConquestScript& row, const ConquestGameManager::Stage& state);
  void showFighters(int stageId) const;
  void showStage(const ConquestScript& row, const ConquestGameManager::Stage& state);
  void showControl(const ConquestScript& row, const ConquestGameManager::Stage& state);
  void showBoss(const ConquestScript& row, const ConquestGameManager::Stage& state);
};
