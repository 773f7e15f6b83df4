// Loads all data tables, in an order in which each finds those that it refers to.
#pragma once

#include <string>

#include "core/tables/table_faults.h"

class ScriptManager : public TableFaults {
 public:
  // False when a table that the login needs could not be loaded; the log says what was wrong.
  static bool LoadAllScripts();
  static bool LoadUnitScripts();  // those that battles need, the first of all
  static bool isUnitScriptsLoad();
  // Reports a battle's map that is missing, and whom it places though the table of units has no such row.
  static void CheckMapFile(const std::string& name);
};
