#include "modes/campaign/league/league_hero_manager.h"

#include <algorithm>

#include "battle/chain/chain_attack_controller.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/base/id_list.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(LeagueHeroManager)

namespace {

bool isBeaten(const Units& side) {
  return std::ranges::all_of(side,
                             [](const GameObject& hero) { return !hero || hero->get<StageUnitStatus>()->isEnd(); });
}

}  // namespace

void LeagueHeroManager::init() {
  StageHeroManager::init();
  blueHeros.clear();
  redHeros.clear();
}

void LeagueHeroManager::setHeros(const GameObject& g, int i) {
  heros.push_back(g);
  (i < LineupManager::MEMBEM_MAX ? blueHeros : redHeros).push_back(g);
}

bool LeagueHeroManager::CheckBlueDefeat() const { return isBeaten(blueHeros); }
bool LeagueHeroManager::CheckRedDefeat() const { return isBeaten(redHeros); }

// If the opponent has chosen no attackers, returns the first three heroes that can take part.
Units LeagueHeroManager::GetChainAttackers(std::span<const int> ids, bool isBlue,
                                           LineupManager::ENEMY enemyKind) const {
  if (isBlue) return attackersAmong(blueHeros, ids);
  const bool hasChosen = !ids.empty() && ids.front() != 0;
  if (hasChosen || enemyKind == LineupManager::ENEMY::MAX) return attackersAmong(redHeros, ids);
  const LineupManager::Heroes& lineup = LineupManager::Instance()->GetCompletedEnemyLineup(enemyKind);
  return attackersAmong(redHeros, splitPlaces(ChainAttackController::GetFirstChainAttackSet(lineup)));
}
