// Collects the faults that rows report, one per line, for the authors of the tables. ScriptManager derives from this
// struct.
#pragma once

#include <string>

struct TableFaults {
  static inline bool isFiling = false;
  static inline std::string errorLog = "FILE NAME,RAW,COLUMN,VALUE,ERROR\n";
};
