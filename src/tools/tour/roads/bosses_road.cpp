// Battles from further on in the book. They are entered without the map, and the server hears nothing of them.
#include "app/game_master.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/setup/flow/stage_play_controller.h"
#include "battle/setup/loading/factory_manager.h"
#include "battle/setup/loading/map_json_manager.h"
#include "battle/setup/loading/placement_manager.h"
#include "data/player/user_record.h"
#include "net/requests/start_requests.h"
#include "tools/tour/road.h"

namespace {

constexpr int raidBoss = 9400;

StageResourceManager& hub() { return *FactoryManager::Instance()->ResourceManager; }

bool isBossAnnounced() { return hub().bossAppearUI && hub().bossAppearUI->active(); }
bool isSecondWave() { return FactoryManager::Instance()->PlayController->wave() >= 2; }

Traveller& enter(Traveller& player, int stage, int part) {
  StageStart yes;
  yes.stage_id = stage;
  yes.stage_now = part;
  GameMaster::Instance()->Started(yes);
  return player.untilLoading().awaitFight();
}

// There are no raids yet, so their boss comes into a stage.
void summon(int boss) {
  UserRecord::Instance()->SummonID = boss;
  GameMaster::Instance()->LoadedScene = GameMaster::WARISLAND_SUMMON;
  hub().placementmanager->InitMobObject({.ID = boss, .S = 1, .PX = 15, .PZ = 9, .RY = 270}, 0, nullptr);
  hub().after(0.2f, [] { StageAIHandler::MoveMobs(); });
}

void travel(Traveller& player) {
  player.arrive();
  enter(player, 5, 4).until(isBossAnnounced, 1).look("boss").wait(9).look("boss-fight");
  enter(player, 6, 1).until(isSecondWave, 4).look("waves");
  enter(player, 2, 1);
  summon(raidBoss);
  player.wait(4).look("boss-with-parts");
}

const Road road(Road::Battle, "bosses", travel);

}  // namespace
