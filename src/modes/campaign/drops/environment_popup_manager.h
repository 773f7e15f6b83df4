// The popup that explains the weather of a challenge, of a raid or of the defence. Only the lobby has one; elsewhere
// these calls do nothing.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class StageDataScript;

class EnvironmentPopupManager : public engine::Component {
  COMPONENT(EnvironmentPopupManager, engine::Component)

  enum ENVIRONMENT_POPUP_KIND { CHALLENGE = 0, SUMMON = 1, DEFENCE = 2 };

  static void SetEnvironmentPopup(ENVIRONMENT_POPUP_KIND kind, const StageDataScript* stage = nullptr);
  static void SetChallengePopup(const StageDataScript& stage);
  static void SetSummonPopup();  // does nothing if the player has no boss
  static void SetDefencePopup() { OpenPopup(DEFENCE); }

  std::vector<GameObject> EnviromentPopups;  // the pages; index: ENVIRONMENT_POPUP_KIND
  engine::Ref<engine::Image> challengeEnviroment, summonEnviroment;
  engine::Ref<engine::Text> challengeEnviromentName, challengeEnviromentDesc, summonEnviromentName,
      summonEnviromentDesc;
  std::vector<engine::Ref<engine::Text>> challengeRates, challengeValues;  // from challenge 1 on
  FIELDS(EnviromentPopups, challengeEnviroment, summonEnviroment, challengeEnviromentName, challengeEnviromentDesc,
         summonEnviromentName, summonEnviromentDesc, challengeRates, challengeValues)

 private:
  static engine::Ref<EnvironmentPopupManager> OpenPopup(ENVIRONMENT_POPUP_KIND kind);
  void showLevels(const StageDataScript& stage) const;
};
