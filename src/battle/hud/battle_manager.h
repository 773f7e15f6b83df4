// The battle screen. So far it offers the way out.
#pragma once

#include <memory>

#include "battle/setup/battle_loader.h"
#include "engine/scene/component.h"

class PopupMessage;

class BattleManager : public engine::Component {
  COMPONENT(BattleManager, engine::Component)

  void Load(std::unique_ptr<BattleLoader::Loader> loader);

  void ClickQuestionExitButton();
  OPERATIONS(ClickQuestionExitButton)

 private:
  std::unique_ptr<BattleLoader::Loader> battleLoader;
  engine::Ref<PopupMessage> exitMessage;
};
