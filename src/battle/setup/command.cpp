#include "battle/setup/command.h"

#include "core/game_master.h"

void Command::send(KIND, const engine::Ref<engine::SceneObject>&, Type command) {
  if (command == commandStartDirection) GameMaster::Instance()->commandStartDirection();
}
