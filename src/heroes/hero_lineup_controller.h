// The panel from which battles start. So far only what others ask of it.
#pragma once

#include <string>
#include <vector>

class StageDataScript;

class HeroLineupController {
 public:
  // The models of up to five kinds of enemy in a stage.
  static std::vector<std::string> GetWorldEnemys(const StageDataScript& /*stage*/) { return {}; }
};
