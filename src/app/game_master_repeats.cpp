#include <algorithm>

#include "app/game_master.h"
#include "core/tables/text_numbers.h"
#include "core/ui/ui_define.h"
#include "data/player/user_record.h"
#include "rules/battles.h"

namespace {
const TextNumber most("battlesInARow", battlesInARow);
}

const int GameMaster::MAX_RETRY_COUNT = battlesInARow;

LineupManager::KIND GameMaster::GetLineupKind() const {
  switch (LoadedScene) {
    case STAGE: return LineupManager::WORLD;
    case LEAGUE: return LineupManager::LEAGUE;
    case WARISLAND_SUMMON: return LineupManager::SUMMON;
    case WARISLAND_DEFENCE: return LineupManager::DEFENCE;
    case FRIENDLY: return LineupManager::FRIENDLY;
    default: return LineupManager::MAX;
  }
}

// Returns the highest number of battles in a row; for defences and raids, the number that is left today.
int GameMaster::limitOf(LineupManager::KIND kind) const {
  if (kind == LineupManager::DEFENCE) return UserRecord::Instance()->GetCanCountDailyDefence();
  if (kind == LineupManager::SUMMON) return UserRecord::Instance()->GetCanCountDailySummon();
  return MAX_RETRY_COUNT;
}

int GameMaster::lastRetryCountToday(LineupManager::KIND kind) const {
  return std::min(lastRetryCount[kind], std::max(limitOf(kind) - 1, 0));
}

bool GameMaster::canIncRetry(LineupManager::KIND kind) const { return retry[kind] < limitOf(kind) - 1; }

int GameMaster::IncRetry(LineupManager::KIND kind) {
  return canIncRetry(kind) ? ++retry[kind] : UIDefine::INVALID_VALUE;
}

int GameMaster::DecRetry(LineupManager::KIND kind) {
  if (retry[kind] == 0) return UIDefine::INVALID_VALUE;
  return --retry[kind];
}

bool GameMaster::CheckRetry(LineupManager::KIND kind) { return DecRetry(kind) != UIDefine::INVALID_VALUE; }
