// The panel that starts the battles of every mode: line-ups of both sides, number of battles in a row, and the start
// button. The screen that contains it sets the mode, and whether a battle may start.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "data/player/lineup_manager.h"

class StageDataScript;

class HeroLineupController : public engine::Component {
  COMPONENT(HeroLineupController, engine::Component)
  using Ids = std::vector<int>;
  using FaceKeys = std::vector<std::string>;

  void SetData(LineupManager::KIND lineup_kind);
  void SetStartButtonEnabled(bool enabled);
  void SetButtonEnabledForWorld(bool enabled);  // false also hides the stage's enemies and the plus and minus buttons

  // Show the enemy's line-up, or the heroes that rest this week in the league. Places without a known id stay empty.
  void SetEnemyForStage(TableRow<StageDataScript> stage_data);  // also selects the stage and clears all repetitions
  void SetRestHeroForLeague(const std::string& rest_hero);
  void SetEnemyClanFriendly(const Ids& lineup, const Ids& skin_lineup);
  void SetEnemyForConquest(const Ids& ids) { SetEnemyClanFriendly(ids, {}); }
  void RefreshDropInfo();

  // Returns the face keys of the different enemies in a stage: always five, the last ones empty if there are fewer.
  static FaceKeys GetWorldEnemys(const StageDataScript& stage_data);
  // Whether the mode's limits for the day, or the conquest's time, allow another battle; if not, informs the player.
  static bool checkBattlesLeft(LineupManager::KIND kind);

  void OnClickBattleButton();
  void OnClickBattlePlusButton();
  void OnClickBattleMinusButton();
  void OnClickLineupButton();
  void OnClickDropInfo();
  void OnClickRankingInfo();
  void OnClickLeagueRestHero();
  OPERATIONS(OnClickBattleButton, OnClickLineupButton, OnClickDropInfo, OnClickRankingInfo, OnClickLeagueRestHero,
             OnClickBattlePlusButton, OnClickBattleMinusButton)

  engine::Ref<engine::Animator> BattlePanel;
  engine::Ref<engine::Text> BattleCountText, StartButtonText;
  engine::Ref<engine::Button> startButton, DropItemButton;
  GameObject BattleMinusButton, BattlePlusButton, StartEffect, RankingInfoButton;
  GameObject LineupButton, EnemyLineupButton;  // their first five children are faces
  GameObject LinkUnitFace;
  FIELDS(BattlePanel, BattleCountText, StartButtonText, (startButton, "BattleButton"), DropItemButton,
         BattleMinusButton, BattlePlusButton, StartEffect, RankingInfoButton, LineupButton, EnemyLineupButton,
         LinkUnitFace)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;

 private:
  bool isButtonInteractable() const;
  void showLineup();
  void showCount();
  void showEnemies(const FaceKeys& keys);
  void showLinkUnit(int unit_id);
  engine::Sequence startBattle();

  LineupManager::KIND lineupKind = LineupManager::MAX;
  TableRow<StageDataScript> stageDataScript;  // the stage that was shown last
  std::vector<std::string> RestHeroes;        // names of the heroes that rest in the league this week
};
