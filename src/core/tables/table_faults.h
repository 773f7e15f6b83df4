// Collects the faults that rows report, one per line, for the authors of the tables. ScriptManager offers this struct
// under its own name.
#pragma once

#include <string>

struct TableFaults {
  static inline bool isFiling = false;
  static inline std::string errorLog = "FILE NAME,RAW,COLUMN,VALUE,ERROR\n";
};
