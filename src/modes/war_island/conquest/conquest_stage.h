// A stage on the conquest's map, and the panel that tells of it and starts its battle.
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
  std::vector<GameObject> Player;  // a mark for each who is there
  GameObject AttackSignal, HelpSignal, Lock, Won;
  FIELDS(id, Icon, Progress, Name, HowFar, AttackSignalNumber, HelpSignalNumber, Player, AttackSignal, HelpSignal, Lock,
         Won)

  void onCreated() override { OnChangeStage(); }

 private:
  void showPlayers(const ConquestGameManager::Stage& state) const;
};

class ConquestStageDetail : public engine::Component {
  COMPONENT(ConquestStageDetail, engine::Component)

  void init(int id);  // also selects it for the battle
  void Close();
  OPERATIONS(Close)

  engine::Ref<ConquestStage> stage;
  GameObject StageInfoPanel, ControlStageInfoPanel, BossInfoPanel;
  engine::Ref<engine::Text> StageKind, StageName, StageMissionName, StageMissionDesc, StageState, StageBuff, StageTip;
  engine::Ref<engine::Text> ControlKind, ControlName, ControlState, ControlBuff;
  engine::Ref<engine::Text> BossKind, BossName, BossHp, BossWounds, BossFury, BossBuff, BossState;
  GameObject BossBonus;
  engine::Ref<engine::Text> StageProgress, ControlTask, Fighters;  // how far it is, what is left, and who is there
  engine::Ref<engine::Image> BossImage;
  engine::Ref<HeroLineupController> lineupController;
  FIELDS(stage, StageInfoPanel, ControlStageInfoPanel, BossInfoPanel, StageKind, StageName, StageMissionName,
         StageMissionDesc, StageState, StageBuff, StageTip, ControlKind, ControlName, ControlState, ControlBuff,
         BossKind, BossName, BossHp, BossWounds, BossFury, BossBuff, BossBonus, BossState, BossImage, StageProgress,
         ControlTask, Fighters, lineupController)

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
