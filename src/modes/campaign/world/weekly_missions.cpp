#include "modes/campaign/world/weekly_missions.h"

#include "data/player/user_record.h"

void WeeklyMissions::setMissions(const std::vector<WorldMission>& missions) {
  const auto slots = missionSlots();
  for (std::size_t slot = 0; slot < std::min(slots.size(), missions.size()); ++slot) *slots[slot] = missions[slot];
}

void WeeklyMissions::storeMissions() {
  for (int slot = 0; const std::optional<WorldMission>* told : missionSlots()) {
    if (*told) UserRecord::Instance()->UpdateWorldMission(slot, **told);
    ++slot;
  }
}
