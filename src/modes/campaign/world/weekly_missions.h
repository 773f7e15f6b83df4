// The six missions of the world map, used by three replies.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "data/tables/world_mission.h"

struct WeeklyMissions {
  std::optional<WorldMission> w_w_m_1, w_w_m_2, w_w_m_3, w_w_m_4, w_w_m_5, w_w_m_6;
  FIELDS(w_w_m_1, w_w_m_2, w_w_m_3, w_w_m_4, w_w_m_5, w_w_m_6)

  auto missionSlots() { return std::array{&w_w_m_1, &w_w_m_2, &w_w_m_3, &w_w_m_4, &w_w_m_5, &w_w_m_6}; }
  void setMissions(const std::vector<WorldMission>& missions);
  // Replaces the player's missions; a slot without a value stays as it is.
  void storeMissions();
};
