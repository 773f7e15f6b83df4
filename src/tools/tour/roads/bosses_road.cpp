// Battles from further on in the book. They are entered without the map, and the server hears nothing of them.
#include "app/game_master.h"
#include "battle/setup/flow/battle_links.h"
#include "engine/scene/world.h"
#include "net/requests/start_requests.h"
#include "tools/tour/road.h"

using namespace battle_links;

namespace {

bool isBossAnnounced() { return hub().bossAppearUI && hub().bossAppearUI->active(); }
bool isSecondWave() { return play().wave() >= 2; }

bool isOnTheVine() {
  const GameObject dangler = engine::findObject("amazonh(Clone)");
  return dangler && dangler->position().y < 3.6f;
}

Traveller& enter(Traveller& player, int stage, int part) {
  StageStart yes;
  yes.stage_id = stage;
  yes.stage_now = part;
  GameMaster::Instance()->Started(yes);
  return player.untilLoading().awaitFight();
}

void travel(Traveller& player) {
  player.arrive();
  enter(player, 5, 4).until(isBossAnnounced, 1).look("boss").wait(9).look("boss-fight");
  enter(player, 6, 1).until(isSecondWave, 4).look("waves");
  enter(player, 14, 1).until(isOnTheVine).look("vine");
}

const Road road(Road::Battle, "bosses", travel);

}  // namespace
