// Table of the units in each wave of the defence, and of the stories between the waves.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class DefenceWaveScript : public Table<DefenceWaveScript> {
 public:
  // The waves of a round, and the moments for stories: before a run that begins with this round, before the round, and
  // after it.
  enum WaveKind : int { WAVE1 = 1, WAVE2 = 2, WAVE3 = 3, DEFENCE_BEFORE = 8, WAVE_BEFORE = 9, WAVE_AFTER = 99 };

  static constexpr int BOSS_ID = 9999;

  int id = 0;
  int round = 0;
  std::string name;
  WaveKind wave_kind = WAVE1;
  std::vector<int> unit;   // ids of the units
  int stage_event_id = 0;  // 0: no story

  // These take a round and a WaveKind. The list of units is empty if there is no such wave.
  static std::vector<int> GET_ROUND(int round, int wave);
  static std::string GET_NAME(int round, int wave);
  static bool EXIST_STAGE_EVENT(int round, int wave);
  static std::vector<int> GET_STAGE_EVENT_LIST(int round, int wave);
  static int GET_LAST_ROUND();

  void read(Cells& row);
};
