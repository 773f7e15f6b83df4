// Shows on the result screen what a conquest's battle has gained. The server reports that a moment after the battle.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "modes/war_island/conquest/conquest_game_manager.h"

class ConquestGain : public engine::Component {
  COMPONENT(ConquestGain, engine::Component)

  engine::Ref<engine::Image> StageIcon;
  engine::Ref<engine::Text> Contribute, Progress, Title, Desc;
  FIELDS(StageIcon, Contribute, Progress, Title, Desc)

  void onCreated() override;
  void onEnabled() override;

 private:
  void OnGain(const ConquestGameManager::Gain& gain);
  void OnRefuse();
  void OnChangeGameData();
  void tellOfLateNews();
  void showStage() const;
  void show(const std::string& title, const std::string& desc) const;
};
