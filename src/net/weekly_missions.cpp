/*
 * Copies the missions that are present to the user record, under their slot's index.
 */
#include "net/weekly_missions.h"

#include "data/user_record.h"

void WeeklyMissions::storeMissions() {
  for (int slot = 0; const std::optional<WorldMission>* told : missionSlots()) {
    if (*told) UserRecord::Instance()->UpdateWorldMission(slot, **told);
    ++slot;
  }
}
