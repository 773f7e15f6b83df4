// The bar at the top of the battle screen: place, progress and time. Each kind of battle listens to the events to
// choose how sections or waves are shown.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class StageUnitStatus;

class BattleTitle : public engine::Component {
  COMPONENT(BattleTitle, engine::Component)
  using Label = engine::Ref<engine::Text>;

  // Select the layout: InitPVPTitle for a battle between two players, InitPVETitle for all others.
  void InitPVETitle(const std::string& title);
  void InitPVPTitle(const std::string& blueName, const std::string& redName);
  void SetSyncText();  // the player's own sync
  void SetSyncText(int rate);
  void InitEnviromentEffect(int kind);  // `kind` below 1: no effect
  void UpdateTimer(float time);

  engine::Event<int> InitSectionEvent, UpdateSectionUIEvent, UpdateWaveUIEvent;
  void InitSection(int count) { InitSectionEvent(count); }
  void UpdateSectionUI(int count) { UpdateSectionUIEvent(count); }
  void UpdateWaveUI(int count) { UpdateWaveUIEvent(count); }
  // Listeners for the three events above: they show a bar of sections, or the number of the round.
  void InitSectionImage(int count);
  void UpdateWaveCount(int count);  // highlights this section; counts from 1
  void InitRoundText(int round);
  void UpdateRoundText(int count);

  // Show the boss of a raid or a conquest, and the parts of a raid's boss.
  void InitMobInfo(const engine::Ref<StageUnitStatus>& status) { mobStatus = status; }
  void TurnOnMobInfo();
  void RefreshSuperMonsterHP();
  void InitSummonParts(int count);
  void SetSummonPart(int index, const std::string& spritePath, const engine::Ref<StageUnitStatus>& status);

  Label titleText, blueTeamName, redTeamName, roundText, mobHP, syncText;
  engine::Ref<engine::Image> enviromentImage, mobImage;
  GameObject waveUI, SummonParts, PVETitle, PVPTitle;
  std::vector<Label> PVETimeTexts, PVPTimeTexts;  // one per digit
  engine::Ref<engine::Material> grayscale;
  FIELDS(titleText, blueTeamName, redTeamName, roundText, mobHP, syncText, enviromentImage, mobImage, waveUI,
         SummonParts, PVETitle, PVPTitle, PVETimeTexts, PVPTimeTexts, grayscale)

 private:
  void showFace(bool isPVP);
  void drawTimer();
  void colourByHP(const engine::Ref<engine::Image>& image, const engine::Ref<StageUnitStatus>& status);

  engine::Ref<StageUnitStatus> mobStatus;
  std::vector<Label> timeTexts;  // of the current layout
  int shownSeconds = 0;
  std::vector<GameObject> waveAreas, parts;
};
