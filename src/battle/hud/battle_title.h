// The bar at the top of the battle screen: where we are, how far, and how long it still takes. What a section or a wave
// looks like on it, the kind of battle says by listening.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/event.h"

class StageUnitStatus;

class BattleTitle : public engine::Component {
  COMPONENT(BattleTitle, engine::Component)
  using Label = engine::Ref<engine::Text>;

  // Its two faces.
  void InitPVETitle(const std::string& title);
  void InitPVPTitle(const std::string& blueName, const std::string& redName);
  void SetSyncText();  // the player's own
  void SetSyncText(int rate);
  void InitEnviromentEffect(int kind);  // below 1: none
  void UpdateTimer(float time);

  engine::Event<int> InitSectionEvent, UpdateSectionUIEvent, UpdateWaveUIEvent;
  void InitSection(int count) { InitSectionEvent(count); }
  void UpdateSectionUI(int count) { UpdateSectionUIEvent(count); }
  void UpdateWaveUI(int count) { UpdateWaveUIEvent(count); }
  // What listeners choose from: a bar of sections, or a round's number.
  void InitSectionImage(int count);
  void UpdateWaveCount(int count);  // lights that section, from 1
  void InitRoundText(int round);
  void UpdateRoundText(int count);

  // The boss of a raid, and its parts.
  void InitMobInfo(const engine::Ref<StageUnitStatus>& status) { mobStatus = status; }
  void TurnOnMobInfo();
  void RefreshSuperMonsterHP();
  void InitSummonParts(int count);
  void SetSummonPart(int index, const std::string& spritePath, const engine::Ref<StageUnitStatus>& status);

  Label titleText, blueTeamName, redTeamName, roundText, mobHP, syncText;
  engine::Ref<engine::Image> enviromentImage, mobImage;
  GameObject waveUI, SummonParts, PVETitle, PVPTitle;
  std::vector<Label> PVETimeTexts, PVPTimeTexts;  // a digit each
  engine::Ref<engine::Material> grayscale;
  FIELDS(titleText, blueTeamName, redTeamName, roundText, mobHP, syncText, enviromentImage, mobImage, waveUI,
         SummonParts, PVETitle, PVPTitle, PVETimeTexts, PVPTimeTexts, grayscale)

 private:
  void showFace(bool isPVP);
  void drawTimer();
  void colourByHP(const engine::Ref<engine::Image>& image, const engine::Ref<StageUnitStatus>& status);

  engine::Ref<StageUnitStatus> mobStatus;
  std::vector<Label> timeTexts;  // of the face that shows
  int shownSeconds = 0;
  std::vector<GameObject> waveAreas, parts;
};
