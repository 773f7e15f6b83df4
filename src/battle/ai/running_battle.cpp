#include "battle/ai/running_battle.h"

#include "core/game_master.h"
#include "modes/war_island/conquest_game_manager.h"
#include "modes/war_island/conquest_script.h"

bool running::isDefence() {
  const GameMaster::SceneType scene = GameMaster::Instance()->LoadedScene;
  if (scene != GameMaster::CONQUEST) return scene == GameMaster::WARISLAND_DEFENCE;
  const TableRow<ConquestScript> stage = ConquestScript::GET(ConquestGameManager::Instance()->SelectStageId);
  return stage && stage->stage_kind == ConquestScript::CONTROL;
}
