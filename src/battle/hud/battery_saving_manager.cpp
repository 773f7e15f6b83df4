#include "battle/hud/battery_saving_manager.h"

#include "app/game_master.h"
#include "lobby/not_yet.h"

REGISTER(BatterySavingManager)

void BatterySavingManager::SetMode(bool isOn) {
  if (isOn) TellNotYetWritten();
}

void BatterySavingManager::ResetMode() {
  if (GameMaster::Instance()->IsFirstAutoBattle()) results.clear();
}
