#include "battle/loading/arena.h"

#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_script.h"

GameMaster::SceneType loadedArena() {
  const GameMaster::SceneType scene = GameMaster::Instance()->LoadedScene;
  if (scene != GameMaster::CONQUEST) return scene;
  const TableRow<ConquestScript> stage = ConquestScript::GET(ConquestGameManager::Instance()->SelectStageId);
  if (stage && stage->stage_kind == ConquestScript::CONTROL) return GameMaster::WARISLAND_DEFENCE;
  if (stage && stage->stage_kind == ConquestScript::NAMED) return GameMaster::WARISLAND_SUMMON;
  return scene;
}
