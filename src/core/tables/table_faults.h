// For whoever writes the tables: collects what rows report, one line each. ScriptManager offers it under its own name.
#pragma once

#include <string>

struct TableFaults {
  static inline bool isFiling = false;
  static inline std::string errorLog = "FILE NAME,RAW,COLUMN,VALUE,ERROR\n";
};
