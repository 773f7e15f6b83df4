// The lobby's home screen: a button for each feature, marks where something new waits, an arrow for beginners, and the
// player's heroes, who appear one after another.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/ui/view.h"

class MainViews : public engine::Component {
  COMPONENT(MainViews, engine::Component)

  // What to open on arrival: the player's record card (`onGoggle`), a lesson (`view` "ClickSchool", `data`: the
  // lesson's id), or both.
  static std::string BuildInitData(bool onGoggle, const std::string& view, int data);
  void InitAction(const std::string& data);

  void SetGoImage();
  void showLocksAndMarks();  // updates the locks, the beginners' arrow, and the marks of the clan and the war island
  void ClanNewMarkShow(bool isShow);
  void changeModeState(bool existNew);
  void changeItemState(bool existNew);
  void changeMessageNew();
  void changeMissionNewMarkShow();
  void changeResearchNewMarkShow();

  void OnClickWorldButton() { open(View::world); }
  void OnClickLeagueButton() { open(View::league); }
  void OnClickWarIslandButton();
  void OnClickModButton() { open(View::mod); }
  void OnClickItemButton() { open(View::item); }
  void OnClickBookButton() { open(View::book); }
  void OnClickMissionButton() { open(View::mission); }
  void OnClickResearchButton() { open(View::research); }
  void OnClickMessageButton() { open(View::message); }
  void OnClickRelayStationButton() { open(View::relayStation); }
  void OnClickWeeklyRewardButton() { open(View::weekly_reward); }
  void OnClickHeroButton();
  void OnClickClanButton();
  void OnClickClanButtonLock();
  void OnClickWarIslandButtonLock();
  void OnClickPlugButton();
  void OnClickSuperballFirstBuy();
  void OnClickSuperPassBuy();
  void OnClickPackage();
  OPERATIONS(OnClickWorldButton, OnClickLeagueButton, OnClickWarIslandButton, OnClickModButton, OnClickItemButton,
             OnClickBookButton, OnClickMissionButton, OnClickResearchButton, OnClickMessageButton,
             OnClickRelayStationButton, OnClickWeeklyRewardButton, OnClickHeroButton, OnClickClanButton,
             OnClickClanButtonLock, OnClickWarIslandButtonLock, OnClickPlugButton, OnClickSuperballFirstBuy,
             OnClickSuperPassBuy, OnClickPackage)

  engine::Ref<engine::Text> ModTextNone, ModTextRare, ModTextLegendary, ModTextSuper, ChapterText;
  engine::Ref<engine::Gauge> ChapterGauge;
  engine::Ref<engine::FigureRenderer> hero1, hero2;  // each has the particles of its entry as a child
  GameObject newMarkMod, newMarkItem, newMarkMessage, newMarkClan, newMarkMission, newMarkResearch, newMarkWarisland,
      newMarkWeeklyReward;
  std::vector<engine::Ref<engine::Text>> WeeklyRewardBubbles;
  engine::Ref<engine::Button> ClanButton, WarislandButton;
  GameObject ClanButtonLock, WarislandButtonLock, SuperballFirstBuy, AprilFoolButton;
  GameObject GoImageWorld, GoImageWarIsLand, GoImageLeague;
  FIELDS(ModTextNone, ModTextRare, ModTextLegendary, ModTextSuper, ChapterText, ChapterGauge, hero1, hero2, newMarkMod,
         newMarkItem, newMarkMessage, newMarkClan, newMarkMission, newMarkResearch, newMarkWarisland,
         newMarkWeeklyReward, WeeklyRewardBubbles, ClanButton, WarislandButton, ClanButtonLock, WarislandButtonLock,
         SuperballFirstBuy, AprilFoolButton, GoImageWorld, GoImageWarIsLand, GoImageLeague)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;

 private:
  static void open(View view, const std::string& data = "");
  void showProgress();
  void showCounts();
  void showLocks();
  void showDay();
  void askForRankingRewards();
  void showRankingRewards();
  engine::Sequence showcase();
  engine::Sequence praiseFirstPrizes();

  std::size_t textureIndex = 0;  // index of the hero that appears next
  engine::SequenceHandle praising;
};
