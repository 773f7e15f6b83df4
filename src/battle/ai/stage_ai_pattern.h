// The target rules: which of its enemies a unit prefers. A rule names all that it ranks best, and leaves the choice
// among them to its caller.
#pragma once

#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/pattern_script.h"
#include "engine/base/math.h"

class StageAIHandler;

class StageAIPattern {
 public:
  // The result is cleared first, and must not be the list of candidates.
  static void findTargets(const GameObject& unit, const Units& candidates, PatternScript::TARGET rule, Units& result);

  // Units ordered by one of their numbers, as a chooser sees them. Without one, what depends on it doesn't count.
  struct Order {
    double (*value)(const StageAIHandler& unit, const StageAIHandler* chooser);
    bool isDescending;
    bool isByTenths = false;  // then a rule takes all within a tenth as equals

    double key(const StageAIHandler& unit, const StageAIHandler* chooser) const {  // the least comes first
      return isDescending ? -value(unit, chooser) : value(unit, chooser);
    }
    GameObject first(const Units& units, const GameObject& chooser = {}) const;  // of equals the earliest
  };
  // None for a rule that looks at more than each unit by itself.
  static const Order* orderOf(PatternScript::TARGET rule);

  static const Order distanceAscending, distanceDescending;
  static const Order basemaxhpDescending;
  static const Order currenthpAscending, currenthpDescending;  // by the share that is left
  static const Order movingspeedAscending, movingspeedDescending;
  static const Order baseatkspeedAscending, baseatkspeedDescending;
  static const Order normalatkdamageAscending, normalatkdamageDescending;
  static const Order basedefAscending, basedefDescending;
  static const Order baseatkAscending, baseatkDescending;
  static const Order baseatkAndAtkspeedAscending, baseatkAndAtkspeedDescending;
  static const Order basemaxhpAndbasedefAscending, basemaxhpAndbasedefDescending;
  static const Order BaseCriticalRateAscending, BaseCriticalRateDescending;
};
