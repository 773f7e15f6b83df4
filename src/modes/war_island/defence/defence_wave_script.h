// Who comes in which wave of the defence, and the stories told between the waves.
#pragma once

#include <string>
#include <vector>

#include "core/tables/table.h"

class DefenceWaveScript : public Table<DefenceWaveScript> {
 public:
  // The waves of a round, and the moments for stories: before a run that begins with the round, before the round and
  // after it.
  enum WaveKind : int { WAVE1 = 1, WAVE2 = 2, WAVE3 = 3, DEFENCE_BEFORE = 8, WAVE_BEFORE = 9, WAVE_AFTER = 99 };

  static constexpr int BOSS_ID = 9999;

  int id = 0;
  int round = 0;
  std::string name;
  WaveKind wave_kind = WAVE1;
  std::vector<int> unit;   // their ids
  int stage_event_id = 0;  // 0: no story

  // Of a round and a WaveKind: the units, none when there is no such wave.
  static std::vector<int> GET_ROUND(int round, int wave);
  static std::string GET_NAME(int round, int wave);
  static bool EXIST_STAGE_EVENT(int round, int wave);
  static std::vector<int> GET_STAGE_EVENT_LIST(int round, int wave);
  static int GET_LAST_ROUND();

  void read(Cells& row);
};
