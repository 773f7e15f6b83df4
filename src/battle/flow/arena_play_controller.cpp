#include "battle/flow/arena_play_controller.h"

#include "battle/commands/battle_commands.h"
#include "engine/base/random.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(ArenaPlayController)

namespace {

constexpr int placeTries = 30;
constexpr float placeRadius = 0.5f;

}  // namespace

void ArenaPlayController::init() {
  StagePlayController::init();
  linkunit = nullptr;
}

bool ArenaPlayController::IsInSectionRange(Vec3 pos) const {
  const Vec3 way = pos - mapCenter;
  const float reach = mapRadius - edgeMargin;
  return dot(way, way) <= reach * reach;
}

Vec3 ArenaPlayController::GetRandomPosition(const GameObject&, bool isIn, bool isCenter) const {
  const Vec2 reach = halfSize() - edgeMargin;
  for (int tries = 0; isIn && !isCenter && tries < placeTries; ++tries) {
    const float x = randomFloat(-reach.x, reach.x);
    const Vec3 place = mapCenter + Vec3(x, 0, randomFloat(-reach.y, reach.y));
    if (IsEmptyPosition(place, placeRadius)) return place;
  }
  return mapCenter;
}

void ArenaPlayController::sendOutcome(int outcome) { Command::send(object(), commands::Ending{outcome}); }

// isOver doesn't matter here: a mode may have set it earlier, while it reports its last round.
void ArenaPlayController::commandPlayHeroScene(const commands::Ending& ending) {
  if (std::exchange(hasOutcome, true)) return;
  SetGameEnd();
  if (ending.outcome == Defeat)
    DefeatBlueTeam();
  else
    WinBlueTeam();
}
