// The battle screen. So far it offers the way out, the pause and the options.
#pragma once

#include <memory>

#include "battle/setup/battle_loader.h"
#include "engine/scene/component.h"

class PopupMessage;

class BattleManager : public engine::Component {
  COMPONENT(BattleManager, engine::Component)

  void Load(std::unique_ptr<BattleLoader::Loader> loader);

  engine::Ref<engine::SceneObject> TimeStopPanel;  // the options
  FIELDS(TimeStopPanel)

  void ClickSetupButton();
  void ClickQuestionExitButton();
  void ClickPauseButton();                          // or goes on
  bool IsLockPauseButton() const { return false; }  // a pause is about to begin
  OPERATIONS(ClickSetupButton, ClickQuestionExitButton, ClickPauseButton)

 private:
  std::unique_ptr<BattleLoader::Loader> battleLoader;
  engine::Ref<PopupMessage> exitMessage;
};
