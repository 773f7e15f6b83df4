// The four missions of the day, and the time that is left for them when the view opens.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "data/tables/mission_script.h"

class MissionPanel : public engine::Component {
  COMPONENT(MissionPanel, engine::Component)

  void SetData(int index, const engine::Ref<engine::Sprite>& place, const TableRow<MissionScript>& mission);
  void UpdateData();
  void OnClickReward();
  void OnClickShortCut();
  OPERATIONS(OnClickReward, OnClickShortCut)

  engine::Ref<engine::Image> TitleImage;
  engine::Ref<engine::Text> Title, Desc, Status, SuperBallText, GoldText;
  engine::Ref<engine::Gauge> Progress;
  GameObject SuperBallIcon, GoldIcon;  // contain SuperBallText and GoldText
  GameObject RewardButton, ShortCutButton, CompleteButton, MissionRewardEffect;
  FIELDS(TitleImage, Title, Desc, Status, SuperBallText, GoldText, Progress, SuperBallIcon, GoldIcon, RewardButton,
         ShortCutButton, CompleteButton, MissionRewardEffect)

 private:
  int missionIndex = 0;
  TableRow<MissionScript> missionScript;
};

class MissionView : public engine::Component {
  COMPONENT(MissionView, engine::Component)

  engine::Ref<engine::Text> MissionNotice;
  std::vector<engine::Ref<engine::Sprite>> PlaceImage;  // index: MissionScript::GetPlace
  std::vector<engine::Ref<MissionPanel>> missionPanels;
  FIELDS(MissionNotice, PlaceImage, missionPanels)

  void onCreated() override;
  void onEnabled() override;

 private:
  void showMissions();
  void showTimeLeft();
};
