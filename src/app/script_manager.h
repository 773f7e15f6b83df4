// Loads all data tables, in the order of their dependencies.
#pragma once

#include <string>
#include <string_view>

#include "core/tables/table_faults.h"

class ScriptManager : public TableFaults {
 public:
  // Returns false if a table that the login needs can't be loaded; the reason is logged.
  static bool LoadAllScripts();
  static bool LoadUnitScripts();  // the tables of units, stages and items, which are loaded first
  static bool isLoaded(std::string_view table);
  static bool isUnitScriptsLoad();
  // Reports a missing map, and units on a map that aren't in the table of units.
  static void CheckMapFile(const std::string& name);
};
