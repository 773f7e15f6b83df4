// The sidebar of the world map for the selected stage: its boss, advice and, once the stage is complete, its
// challenge. Here the player sets the challenge's level and sees its ranking.
#pragma once

#include <optional>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "engine/base/event.h"
#include "engine/base/math.h"
#include "modes/campaign/world/map_panel.h"

class MemoryPool;
class StageDataScript;
class TabBar;
struct TopRanking;

class WorldStageInfo : public MapPanel {
  COMPONENT(WorldStageInfo, MapPanel)

  static inline engine::Event<> OnChangePrev, OnChangeNext, OnClose;
  static inline engine::Event<int> OnChangeInfo;  // sent with the stage's id

  void init(TableRow<StageDataScript> stage);  // opens the panel
  void SelectStage(TableRow<StageDataScript> stage);

  void OnClickPrev();
  void OnClickNext();
  void OnClickDivisionButton(int page);
  void OnClickUpgrade();
  void OnClickDowngrade();
  void OnClickEnvironment();
  OPERATIONS(OnClickEnvironment, OnClickPrev, OnClickNext, OnClickDivisionButton, OnClickUpgrade, OnClickDowngrade)

  void InitRankList();
  void SetRankingList(const std::vector<TopRanking>& ranking);

  engine::Ref<engine::Text> Title, LuluHint, BossInfo, RecommendHero, Status, FirstClearReward, EnvDesc, LockDescText;
  engine::Ref<engine::Button> DowngradeButton, UpgradeButton, Prev, Next;
  engine::Ref<engine::Graphic> RaceBorder;
  engine::Ref<engine::Image> BossImage, EnvIcon;
  GameObject FirstClearPanel, EnvPanel, LockDesc, ChallengeOffer, HeroToWin;
  GameObject RankPrototype, RankScrollContent, NoChallengeText, NoRankingText;
  engine::Ref<TabBar> Tabs;
  FIELDS(Title, LuluHint, BossInfo, RecommendHero, Status, FirstClearReward, EnvDesc, LockDescText, DowngradeButton,
         UpgradeButton, Prev, Next, RaceBorder, BossImage, EnvIcon, FirstClearPanel, EnvPanel, LockDesc, ChallengeOffer,
         HeroToWin, RankPrototype, RankScrollContent, NoChallengeText, NoRankingText, Tabs)

  void onCreated() override;
  void onDisabled() override;
  void onFrame() override;

 private:
  void showRace();
  void showStory();
  void showLock();
  void showChallenge();
  template <class Request>
  void changeLevel(const engine::Ref<engine::Button>& button);
  void onClosing() override { OnClose(); }

  TableRow<StageDataScript> script;
  engine::Ref<MemoryPool> rankRows;
  std::optional<engine::Vec2> startPosition;  // where the pointer was pressed on the panel, in pixels
};
