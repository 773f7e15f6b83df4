// Loads all data tables, in an order in which each finds those that it refers to.
#pragma once

#include <string>

class ScriptManager {
 public:
  // False when a table that the login needs could not be loaded; the log says what was wrong.
  static bool LoadAllScripts();
  static bool LoadUnitScripts();  // those that battles need, the first of all
  static bool isUnitScriptsLoad();

  // For whoever writes the tables: collects what rows report, one line each.
  static inline bool isFiling = false;
  static inline std::string errorLog = "FILE NAME,RAW,COLUMN,VALUE,ERROR\n";
};
